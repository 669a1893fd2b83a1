import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { getPerm } from '@/global/session/permissions'
import { inviteFriends } from '@/module/friend/invite-friends'
import type { Group } from './group'

/** `done` is what the member reads afterwards: a group's card looks as before. */
type Entry = [text: English, api: string, ask: English, done: English]

const joined = 'You are a member of this group now.'

/** What each relation to a group offers. The first one that holds counts. */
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

/** What can be done with a group. */
export class GroupActions extends ItemController<Group> {
  /** How the member can join, or decline to. Those who have joined can only leave. */
  getRelationActions(): ItemAction[] {
    const [, ...entries] = relations.find(([holds]) => holds(this.item))!
    return entries.map(([text, api, ask, toast]) => ({ text, api, ask, toast }))
  }

  /** What a member will most likely want next. */
  getSteps(): ItemAction[] {
    if (this.item.isOwner()) return [{ text: 'Invite', run: this.invite }]
    return this.item.isMember() ? [] : this.getRelationActions()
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
      ...this.getRelationActions(),
      { text: 'Invite', run: this.invite, show: isOwner || item.canInvite() },
      { text: 'Report', run: this.onItemReport, show: !isOwner },
      { text: 'Share', run: this.onItemShare },
    ]
  }

  private invite(): Promise<void> {
    const iGroupId = this.item.getId()
    return inviteFriends({
      load: 'group/getinvitepeople',
      query: { iGroupId, sAction: 'all', amountOfFriend: 9999, iPage: 1, LastFriendIdViewed: 0 },
      api: 'group/invite',
      body: aUserIds => ({ iGroupId, aUserIds }),
      toast: 'Invited successfully.',
    })
  }
}
