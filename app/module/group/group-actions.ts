import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { toAddress } from '@/global/navigation/address'
import { getPerm } from '@/global/session/permissions'
import { openInviteWindow } from '@/module/friend/invite-friends'
import type { Group } from './group'

const joined = 'You are a member of this group now.'

/** Each has a message for its success, because a group's card in a list looks the same as before. */
const membershipActions = {
  join: { text: 'Join', api: 'group/join', ask: 'Would you like to join this group?', toast: joined },
  request: {
    text: 'Request Membership',
    api: 'group/request',
    ask: 'Would you like to request membership in this group?',
    toast: 'Your request has been sent.',
  },
  cancelRequest: {
    text: 'Cancel Membership Request',
    api: 'group/cancel',
    ask: 'Would you like to cancel your request?',
    toast: 'Your request has been cancelled.',
  },
  accept: {
    text: 'Accept Invitation',
    api: 'group/accept',
    ask: 'Would you like to accept the invite?',
    toast: joined,
  },
  ignore: {
    text: 'Ignore Invitation',
    api: 'group/reject',
    ask: 'Would you like to reject the invite?',
    toast: 'You have rejected the invite.',
  },
  leave: {
    text: 'Leave Group',
    api: 'group/leave',
    ask: 'Are you sure you want to leave this group?',
    toast: 'You have left this group.',
  },
} satisfies Record<string, ItemAction>

/** The actions in a group's menu, in lists and on the group's own page. */
export class GroupActions extends ItemController<Group> {
  /** The actions with which the member joins the group or asks to, answers an invitation, or leaves. */
  getMembershipActions(): ItemAction[] {
    const { item } = this
    const { join, request, cancelRequest, accept, ignore, leave } = membershipActions
    if (item.isOwner()) return []
    if (item.isMember()) return [leave]
    if (item.isInvited()) return [accept, ignore]
    if (item.isRequestedMembership()) return [cancelRequest]
    return item.isNeedApprove() ? [request] : [join]
  }

  /** The actions that the group's page offers as buttons, because the member will most likely want one of them next. */
  getMainActions(): ItemAction[] {
    if (this.item.isOwner()) return [{ text: 'Invite', run: this.inviteFriends }]
    return this.item.isMember() ? [] : this.getMembershipActions()
  }

  override getActions(): ItemAction[] {
    const { item } = this
    const isOwner = item.isOwner()
    return [
      { text: 'Edit', address: toAddress('groups', 'edit', item.getId()), show: isOwner && getPerm('group.edit') },
      this.deletion({
        text: 'Delete',
        api: 'group/delete',
        ask: 'Do you want to delete this group?',
        show: isOwner && getPerm('group.delete'),
      }),
      { text: 'Message Members', address: this.messageAddress, show: isOwner },
      ...this.getMembershipActions(),
      { text: 'Invite', run: this.inviteFriends, show: isOwner || item.canInvite() },
      { text: 'Report', run: this.onItemReport, show: !isOwner },
      { text: 'Share', run: this.onItemShare },
    ]
  }

  private inviteFriends(): Promise<void> {
    const iGroupId = this.item.getId()
    return openInviteWindow({
      load: 'group/getinvitepeople',
      // All friends at once.
      query: { iGroupId, sAction: 'all', amountOfFriend: 9999, iPage: 1, LastFriendIdViewed: 0 },
      api: 'group/invite',
      body: aUserIds => ({ iGroupId, aUserIds }),
      toast: 'Invited successfully.',
    })
  }
}
