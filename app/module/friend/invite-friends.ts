import type { Query } from '@/global/base/list/paging'
import type { Id } from '@/global/request/values'
import { openModal } from '@/global/dialog/overlay'
import type { English } from '@/global/language/language'

export interface Invitation {
  /** The request that lists all friends who can be invited, and its data. */
  load: string
  query: Query
  /** The request that invites the chosen friends, and its data. */
  api: string
  body: (ids: Id[]) => object
  /** The text to show after success, if the response has none. */
  toast: English
}

/**
 * Opens the window in which the member chooses friends to invite to something.
 *
 *     openInviteWindow({
 *       load: 'group/getinvitepeople',
 *       query: { iGroupId, sAction: 'all', amountOfFriend: 9999, iPage: 1, LastFriendIdViewed: 0 },
 *       api: 'group/invite',
 *       body: aUserIds => ({ iGroupId, aUserIds }),
 *       toast: 'Invited successfully.',
 *     })
 */
export const openInviteWindow = (invitation: Invitation): Promise<void> =>
  openModal(() => import('./invite-friends.vue'), { invitation })
