import { checkmarkCircle, ellipseOutline } from 'ionicons/icons'
import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { updateOptimistically } from '@/global/base/item/toggle'
import { toAddress } from '@/global/navigation/address'
import type { Reply } from '@/global/request/reply'
import { getPerm } from '@/global/session/permissions'
import { inviteFriends } from '@/module/friend/invite-friends'
import { type EventItem, Rsvp } from './event'

const answers = [
  { code: Rsvp.yes, text: 'Attending' },
  { code: Rsvp.maybe, text: 'Maybe Attending' },
  { code: Rsvp.no, text: 'Not Attending' },
] as const

/** What can be done with an event. */
export class EventActions extends ItemController<EventItem> {
  async answer(iRsvp: Rsvp): Promise<void> {
    const { item } = this
    if (!item.canAnswer()) return
    const show = () => item.setRSVP(iRsvp)
    await updateOptimistically(item, ['iRsvp'], show, options => {
      const whenDone = (reply: Reply) => {
        // The member may have changed their mind by now.
        item.merge({ ...reply.event_data, iRsvp: item.iRsvp })
        options.whenDone(reply)
      }
      // Whoever leaves right after has left: the site gets one after the other.
      return this.change({ api: 'event/addrsvp', data: { iRsvp }, ...options, busy: 'isProcessing', whenDone })
    })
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
    return item.isOnRequest()
      ? [{ text: 'Cancel Invite Request', api: 'event/cancel' }]
      : [{ text: 'Request Invite', api: 'event/request' }]
  }

  /** What a member will most likely want next. */
  getSteps(): ItemAction[] {
    const { item } = this
    return [
      ...this.getJoinActions(),
      { text: 'Invite Guests', run: this.invite, show: item.isOwner() && item.canInvite() },
    ]
  }

  /** `isPage`: the event's page shows the answers already. */
  override getActions(isPage?: boolean): ItemAction[] {
    const { item } = this
    return [
      ...answers.map(({ code, text }) => ({
        text,
        icon: item.getRSVP() === code ? checkmarkCircle : ellipseOutline,
        run: () => this.answer(code),
        show: !isPage && item.canAnswer(),
      })),
      { text: 'Leave Event', api: 'event/leave', show: item.isMember() && !item.isOwner() },
      ...this.getJoinActions(),
      { text: 'Invite Guests', run: this.invite, show: isPage && item.canInvite() },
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

  private invite(): Promise<void> {
    const iEventId = this.item.getId()
    return inviteFriends({
      load: 'event/getinvitepeople',
      query: { iEventId, sAction: 'all', amountOfFriend: 9999, LastFriendIdViewed: 0 },
      api: 'event/invite',
      body: ids => ({ iEventId, sUserId: ids.join() }),
      toast: 'Invited member(s) successfully.',
    })
  }
}
