import type { SiteMember } from '../content/members.ts'
import { isNew } from '../content/per-site.ts'
import { relationsOf } from '../content/relations.ts'
import { getPage, type Handler, isFound, type SitePart } from '../site.ts'

const friend: SitePart = site => {
  const { friends, asked, askedBy, blocked, row } = relationsOf(site)
  /** Creates a handler that moves a member to `friends`, `asked` or `askedBy`, or removes them from all three. */
  const createMoveHandler =
    (to?: Set<number>): Handler =>
    ({ data }) => {
      for (const set of [friends, asked, askedBy]) set.delete(Number(data.iUserId))
      to?.add(Number(data.iUserId))
    }

  return {
    requests: {
      'friend/fetch': ({ data, me }) => {
        const whose = Number(data.iUserId ?? me.iUserId)
        const isFriend = ({ iUserId }: SiteMember) =>
          whose === me.iUserId ? friends.has(iUserId) : !isNew(whose) && iUserId !== whose && (iUserId + whose) % 3 > 0
        const found = site.members.filter(
          member =>
            isFriend(member) &&
            (data.sAction !== 'mutual' || friends.has(member.iUserId)) &&
            isFound(data.sSearch, member.sTitle, member.sEmail),
        )
        return getPage(found, data.iPage, data.iAmountOfFriend ?? data.iLimit).map(row)
      },
      'friend/add': createMoveHandler(asked),
      'friend/delete': createMoveHandler(),
      'friend/cancelrequest': createMoveHandler(),
      'friend/confirm': createMoveHandler(friends),
      'friend/deny': createMoveHandler(),
      'user/block': call => {
        blocked.add(Number(call.data.iUserId))
        return createMoveHandler()(call)
      },
      'user/unblock': ({ data }) => void blocked.delete(Number(data.iUserId)),
    },
  }
}

export default friend
