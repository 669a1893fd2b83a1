import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { getPerm } from '@/global/session/permissions'
import { openInviteWindow } from '@/module/friend/invite-friends'
import type { Group } from './group'

/** `done` is the message after success. It's needed because a group's card in a list looks the same as before. */
type Entry = [text: English, api: string, ask: English, done: English]

const joined = 'You are a member of this group now.'

/** What the member can do depends on their relation to the group. The first relation that holds is the one that counts. */
const relations: [holds: (group: Group) => boolean, ...entries: Entry[]][] = [
  [group => group.isOwner()],
  [
    group => group.isMember(),
    ['Leave Group', 'group/leave', 'Are you sure you want to leave this group?', 'You have left this group.'],
  ],
  [
    group => group.isInvited(),
    ['Accept Invitation', 'group/accept', 'Would you like to accept the invite?', joined],
    ['Ignore Invitation', 'group/reject', 'Would you like to reject the invite?', 'You have rejected the invite.'],
  ],
  [
    group => group.isRequestedMembership(),
    [
      'Cancel Membership Request',
      'group/cancel',
      'Would you like to cancel your request?',
      'Your request has been cancelled.',
    ],
  ],
  [
    group => group.isNeedApprove(),
    [
      'Request Membership',
      'group/request',
      'Would you like to request membership in this group?',
      'Your request has been sent.',
    ],
  ],
  [() => true, ['Join', 'group/join', 'Would you like to join this group?', joined]],
]

/** The actions in a group's menu, in lists and on the group's own page. */
export class GroupActions extends ItemController<Group> {
  /** The actions with which the member joins the group or asks to, answers an invitation, or leaves. */
  getMembershipActions(): ItemAction[] {
    const [, ...entries] = relations.find(([holds]) => holds(this.item))!
    return entries.map(([text, api, ask, toast]) => ({ text, api, ask, toast }))
  }

  /** The actions that the group's page offers as buttons, because the member will most likely want one of them next. */
  getButtonActions(): ItemAction[] {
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
      query: { iGroupId, sAction: 'all', amountOfFriend: 9999, iPage: 1, LastFriendIdViewed: 0 },
      api: 'group/invite',
      body: aUserIds => ({ iGroupId, aUserIds }),
      toast: 'Invited successfully.',
    })
  }
}
