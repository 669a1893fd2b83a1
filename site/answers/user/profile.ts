import { articlesOf } from '../../content/articles.ts'
import { isNew } from '../../content/per-site.ts'
import { hidden, mentors, profiles } from '../../content/profiles.ts'
import { relationsOf } from '../../content/relations.ts'
import { findArticleTopic } from '../../content/topics.ts'
import { drop, ensureMarkup, getPage, requireItem, type SitePart } from '../../site.ts'

const men = new Set([3, 5, 7, 10, 13])

/** The profiles of members, and their articles and photos. */
const profile: SitePart = site => {
  const { row, following } = relationsOf(site)
  const posts = articlesOf(site)
  const overviews = new Map(Object.entries(mentors).map(([id, { sOverview }]) => [Number(id), sOverview]))

  return {
    requests: {
      'user/detail': requireItem(({ iUserId }) => site.member(iUserId))(member => {
        const id = member.iUserId
        const [first_name, ...rest] = member.sFullName.split(' ')
        const details = {
          first_name,
          last_name: rest.join(' '),
          company: '',
          about_me: '',
          gender: men.has(id) ? 2 : 3,
        }
        return {
          ...row(member),
          iFollowing: member === site.me ? following.size : isNew(id) ? 0 : (id * 7) % 30,
          iLevelId: mentors[id] ? 10 : 4,
          sCoverUrl: member.sCoverUrl ?? mentors[id]?.sCoverUrl ?? '',
          sMentorType: mentors[id]?.sMentorType,
          sOverview: overviews.get(id) ?? '',
          bCanView: !hidden.has(id),
          profile: { ...details, ...profiles[id], ...member.profile },
          isProfileImg: !!member.sProfilePhotoUrl,
          sProfilePhotoUrl: member.sProfilePhotoUrl,
        }
      }),
      'user/edit_overview': ({ data, me }) => void overviews.set(me.iUserId, ensureMarkup(data.sOverview)),
      'user/articleUserList': ({ data, me }) => {
        const found = posts.filter(
          ({ by, is_photo }) => by === Number(data.iUserId) && is_photo === (data.sType === 'photo'),
        )
        return getPage(found, data.iPage, data.iLimit).map(({ id, by, topic, title, photo, is_photo, view_count }) => ({
          id,
          title,
          is_photo,
          view_count,
          photo_url: photo,
          channel_id: topic,
          channel_title: findArticleTopic(topic)!.title,
          is_owner: by === me.iUserId,
        }))
      },
      'goal/postDelete': requireItem(({ iInsightId }) => posts.find(({ id }) => id === Number(iInsightId)))(post =>
        drop(posts, post),
      ),
    },
  }
}

export default profile
