import { checkmarkCircle, ellipseOutline } from 'ionicons/icons'
import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { updateOptimistically } from '@/global/base/item/optimistic'
import { toAddress } from '@/global/navigation/address'
import { getPerm } from '@/global/session/permissions'
import { openInviteWindow } from '@/module/friend/invite-friends'
import { type EventItem, Rsvp } from './event'

const answers = [
  { code: Rsvp.yes, text: 'Attending' },
  { code: Rsvp.maybe, text: 'Maybe Attending' },
  { code: Rsvp.no, text: 'Not Attending' },
] as const

/** The actions in an event's menu, and the member's answer to whether they attend. */
export class EventActions extends ItemController<EventItem> {
  async sendAnswer(iRsvp: Rsvp): Promise<void> {
    const { item } = this
    if (!item.canAnswer()) return
    const data = { iRsvp }
    const sendChange = () => this.changeItem({ api: 'event/addrsvp', data, evenIfPending: true })
    await updateOptimistically(item, () => data, sendChange)
  }

  getJoinActions(): ItemAction[] {
    const { item } = this
    if (item.isMember()) return []
    if (item.isInvited())
      return [
        { text: 'Accept Invite', api: 'event/accept' },
        { text: 'Ignore Invite', api: 'event/reject' },
      ]
    if (!item.isResourceApproval()) return [{ text: 'Join Event', api: 'event/join' }]
    if (item.isOnRequest()) return [{ text: 'Cancel Invite Request', api: 'event/cancel' }]
    return [{ text: 'Request Invite', api: 'event/request' }]
  }

  /** The actions that the event's page offers as buttons, because the member will most likely want one of them next. */
  getMainActions(): ItemAction[] {
    const { item } = this
    return [
      ...this.getJoinActions(),
      { text: 'Invite Guests', run: this.inviteFriends, show: item.isOwner() && item.canInvite() },
    ]
  }

  /** The menu of the event's page (`isPage`) lacks the answers, because the page has buttons for them. */
  override getActions(isPage?: boolean): ItemAction[] {
    const { item } = this
    return [
      ...answers.map(({ code, text }) => ({
        text,
        icon: item.getRSVP() === code ? checkmarkCircle : ellipseOutline,
        run: () => this.sendAnswer(code),
        show: !isPage && item.canAnswer(),
      })),
      { text: 'Leave Event', api: 'event/leave', show: item.isMember() && !item.isOwner() },
      ...this.getJoinActions(),
      { text: 'Invite Guests', run: this.inviteFriends, show: isPage && item.canInvite() },
      { text: 'Share This Event', run: this.onItemShare, show: isPage },
      {
        text: 'Edit Event',
        address: toAddress('events', 'edit', item.getId()),
        show: item.canEdit() && getPerm('event.edit'),
      },
      this.deletion({
        text: 'Delete Event',
        api: 'event/delete',
        ask: 'Are you sure you want to delete this event?',
        show: item.canDelete() && getPerm('event.delete'),
      }),
    ]
  }

  private inviteFriends(): Promise<void> {
    const iEventId = this.item.getId()
    return openInviteWindow({
      load: 'event/getinvitepeople',
      // All friends at once.
      query: { iEventId, sAction: 'all', amountOfFriend: 9999, LastFriendIdViewed: 0 },
      api: 'event/invite',
      body: ids => ({ iEventId, sUserId: ids.join() }),
      toast: 'Invited member(s) successfully.',
    })
  }
}
