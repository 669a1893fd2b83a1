import { toPerson } from '../content/members.ts'
import { forSampleMember } from '../content/per-site.ts'
import { postsOf, serializePost, type SitePost } from '../content/posts.ts'
import { relationsOf } from '../content/relations.ts'
import { drop, type Handler, page, requireItem, type SitePart } from '../site.ts'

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
  /** The members, groups and posts that are hidden from the feed. Their types are needed, because ids aren't unique. */
  let hidden: { id: number; type: string; title?: string }[] = forSampleMember(site, [
    { id: 14, type: 'user' },
    { id: 14, type: 'group', title: 'Night owls &amp; late risers' },
    { id: 10, type: 'user' },
  ])
  const serialize = (post: SitePost) => serializePost(site, post)
  const withPost = requireItem(({ iActionId }) => posts.find(post => post.iActionId === Number(iActionId)))
  const createFlagToggle = (flag: 'bEnabledComment' | 'bEnabledLock') =>
    withPost(post => {
      post[flag] = !post[flag]
      return { message: 'Updated successfully.' }
    })
  const createMemberToggle = (members: 'savedBy' | 'followedBy') =>
    withPost(({ [members]: set }, { me }) => void (set.delete(me.iUserId) || set.add(me.iUserId)))

  const isIn: Record<string, (post: SitePost, value: string) => boolean> = {
    friend: ({ by }) => by === site.me.iUserId || friends.has(by),
    custom_list: ({ by }, list) => by % Number(list) === 0,
    saved: ({ savedBy }) => savedBy.has(site.me.iUserId),
    hashtag: ({ sContent }, tag) => sContent.includes(`#${tag}<`),
  }
  const isHidden = ({ by, iActionId }: SitePost) =>
    hidden.some(({ id, type }) => (type === 'user' && id === by) || (type === 'activity_action' && id === iActionId))
  const find: Handler = ({ data }) => {
    const isWanted = isIn[data.actionFilter] ?? (() => true)
    const isOnWall = ({ by, ...post }: SitePost) => {
      const { oObject, oItem } = post as Record<string, { id: number; type: string } | undefined>
      const id = Number(data.iItemId)
      if (data.sItemType === 'user') return [by, oObject?.id].includes(id)
      return [oObject, oItem].some(thing => thing?.type === data.sItemType && thing?.id === id)
    }
    const isInPage = ({ iActionId }: SitePost) =>
      data.sAction === 'new' ? iActionId > data.iMinId : !Number(data.iMaxId) || iActionId < data.iMaxId
    const found = posts.filter(
      post => !isHidden(post) && isWanted(post, data.filterValue) && (!data.iItemId || isOnWall(post)),
    )
    return found
      .filter(isInPage)
      .slice(0, Number(data.iLimit ?? data.iAmountOfFeed) || 10)
      .map(serialize)
  }

  return {
    requests: {
      'feed/filter_list': () => filters,
      'feed/fetch': find,
      'feed/view': withPost(serialize),
      'feed/refresh': ({ data }) =>
        Object.fromEntries(
          data.aFeedId.map((id: unknown) => {
            const post = posts.find(({ iActionId }) => iActionId === Number(id))
            return [id, post ? serialize(post) : 'deleted']
          }),
        ),
      'feed/hide': ({ data }) => void hidden.push({ id: Number(data.iItemId), type: data.sItemType }),
      'feed/update_save_feed': createMemberToggle('savedBy'),
      'feed/update_notification': createMemberToggle('followedBy'),
      'feed/update_comment': createFlagToggle('bEnabledComment'),
      'feed/update_lock': createFlagToggle('bEnabledLock'),
      'feed/share': () => ({ message: 'Shared successfully.' }),
      'feed/delete': withPost(post => drop(posts, post)),
      'feed/get_unhide_from_list': ({ data }) =>
        page(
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
