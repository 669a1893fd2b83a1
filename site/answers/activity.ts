import { toPerson } from '../content/members.ts'
import { forSampleMember } from '../content/per-site.ts'
import { makePost, postsOf, serializePost, type SitePost } from '../content/posts.ts'
import { relationsOf } from '../content/relations.ts'
import { drop, getPage, type Handler, requireItem, type SitePart, toMarkup } from '../site.ts'

const activity: SitePart = site => {
  const posts = postsOf(site)
  const { friends } = relationsOf(site)
  const filters = [
    { filter_type: 'all', resource_title: 'All', content_id: 0 },
    { filter_type: 'friend', resource_title: 'Friends', content_id: 0 },
    ...forSampleMember(site, [
      { filter_type: 'custom_list', resource_title: 'Running group', content_id: 2 },
      { filter_type: 'custom_list', resource_title: 'Family &amp; neighbours', content_id: 5 },
    ]),
    { filter_type: 'saved', resource_title: 'Saved', content_id: 0 },
  ]
  /** The members, groups and posts that are hidden from the feed. Members and groups can have the same ids. */
  let hidden: { id: number; type: string; title?: string }[] = forSampleMember(site, [
    { id: 14, type: 'user' },
    { id: 14, type: 'group', title: 'Night owls &amp; late risers' },
    { id: 10, type: 'user' },
  ])
  const serialize = (post: SitePost) => serializePost(site, post)
  const withPost = requireItem(({ iActionId }) => posts.find(post => post.iActionId === Number(iActionId)))
  const createFlagToggleHandler = (flag: 'bEnabledComment' | 'bEnabledLock') =>
    withPost(post => {
      post[flag] = !post[flag]
      return { message: 'Updated successfully.' }
    })
  const createMemberToggleHandler = (members: 'savedBy' | 'followedBy') =>
    withPost(({ [members]: set }, { me }) => void (set.delete(me.iUserId) || set.add(me.iUserId)))

  /** For each filter of the feed, whether it shows a post. `value` is the filter's `content_id`, or the name of a hashtag. */
  const filterTests: Record<string, (post: SitePost, value: string) => boolean> = {
    friend: ({ by }) => by === site.me.iUserId || friends.has(by),
    custom_list: ({ by }, list) => by % Number(list) === 0,
    saved: ({ savedBy }) => savedBy.has(site.me.iUserId),
    hashtag: ({ sContent }, tag) => sContent.includes(`#${tag}<`),
  }
  const isHidden = ({ by, iActionId }: SitePost) =>
    hidden.some(({ id, type }) => (type === 'user' && id === by) || (type === 'activity_action' && id === iActionId))
  const isOnWall = ({ by, oObject, oItem }: SitePost, type: string, id: number) =>
    type === 'user'
      ? [by, oObject?.id].includes(id)
      : [oObject, oItem].some(item => item?.type === type && item.id === id)

  const fetchPosts: Handler = ({ data }) => {
    const { actionFilter, filterValue, sItemType, iItemId, sAction, iMinId, iMaxId } = data
    const matchesFilter = filterTests[actionFilter] ?? (() => true)
    return posts
      .filter(post => !isHidden(post) && matchesFilter(post, filterValue))
      .filter(post => !iItemId || isOnWall(post, sItemType, Number(iItemId)))
      .filter(({ iActionId: id }) => (sAction === 'new' ? id > iMinId : !Number(iMaxId) || id < iMaxId))
      .slice(0, Number(data.iLimit ?? data.iAmountOfFeed) || 10)
      .map(serialize)
  }

  return {
    requests: {
      'feed/filter_list': () => filters,
      'feed/fetch': fetchPosts,
      'feed/view': withPost(serialize),
      'feed/refresh': ({ data }) =>
        Object.fromEntries(
          data.aFeedId.map((id: unknown) => {
            const post = posts.find(({ iActionId }) => iActionId === Number(id))
            return [id, post ? serialize(post) : 'deleted']
          }),
        ),
      'feed/hide': ({ data }) => void hidden.push({ id: Number(data.iItemId), type: data.sItemType }),
      'feed/update_save_feed': createMemberToggleHandler('savedBy'),
      'feed/update_notification': createMemberToggleHandler('followedBy'),
      'feed/update_comment': createFlagToggleHandler('bEnabledComment'),
      'feed/update_lock': createFlagToggleHandler('bEnabledLock'),
      'feed/share': ({ data, me }) => {
        const sContent = toMarkup(data.sContent || 'Have a look at this.')
        posts.unshift(makePost(site.newId(), me.iUserId, { sContent }))
        return { message: 'Shared successfully.' }
      },
      'feed/delete': withPost(post => drop(posts, post)),
      'feed/get_unhide_from_list': ({ data }) =>
        getPage(
          hidden
            .filter(({ type }) => type !== 'activity_action')
            .map(source => ({ ...(source.type === 'user' && toPerson(site.member(source.id)!)), ...source })),
          data.iPage,
          data.iLimit,
        ),
      'feed/update_unhide_from': ({ data }) => {
        const isBack = ({ id, type }: { id: number; type: string }) =>
          data.aItems.some((item: any) => Number(item.iItemId) === id && item.sItemType === type)
        hidden = hidden.filter(source => !isBack(source))
        return { message: 'Your settings were saved.' }
      },
    },
  }
}

export default activity
