import { ItemController } from '@/global/base/item/item-controller'
import { isSet } from '@/global/request/values'
import type { Action } from '@/global/dialog/overlay'
import type { English } from '@/global/language/language'
import { findScreenAddress } from '@/global/navigation/navigation'
import type { User } from '@/module/user/user'

interface FriendAction {
  api: string
  ask: English
  toast: English
  /**
   * How the two members are related after the action. `isSentRequest` stands for a friend request of the signed-in member,
   * `isSentRequestBy` for one of the other member.
   */
  flags: Partial<Pick<User, 'isFriend' | 'isSentRequest' | 'isSentRequestBy' | 'isBlocked'>>
}

const done = 'Action completed!' as const
const strangers = { isFriend: false, isSentRequest: false, isSentRequestBy: false }

export const friendActions = {
  add: {
    api: 'friend/add',
    ask: 'Do you want to add this member to your friend list?',
    toast: done,
    flags: { isSentRequest: true, isSentRequestBy: false },
  },
  remove: {
    api: 'friend/delete',
    ask: 'Do you want to remove this member from your friend list?',
    toast: done,
    flags: strangers,
  },
  accept: {
    api: 'friend/confirm',
    ask: 'Do you want to accept this friend request?',
    toast: done,
    flags: { ...strangers, isFriend: true },
  },
  deny: { api: 'friend/deny', ask: 'Do you want to deny this friend request?', toast: done, flags: strangers },
  cancel: {
    api: 'friend/cancelrequest',
    ask: 'Do you want to cancel the friend request to this member?',
    toast: done,
    flags: strangers,
  },
  block: {
    api: 'user/block',
    ask: 'Do you want to block this member?',
    toast: 'Blocked successfully',
    flags: { ...strangers, isBlocked: true },
  },
  unblock: {
    api: 'user/unblock',
    ask: 'Do you want to un-block this member?',
    toast: 'Unblocked successfully',
    flags: { ...strangers, isBlocked: false },
  },
} satisfies Record<string, FriendAction>

/** The actions that make or end a friendship with another member, or block them. */
export class FriendActions<T extends User = User> extends ItemController<T> {
  /** Asks the member to confirm, sends the request, and updates how the two members are related. */
  async changeRelation(action: keyof typeof friendActions): Promise<void> {
    const { flags, ...request } = friendActions[action]
    await this.changeItem({
      ...request,
      onSuccess: () => void Object.assign(this.item, flags),
      // In a list of friends, this removes the row.
      next: action === 'remove' ? this.leave : undefined,
    })
  }

  override getActions(): Action[] {
    if (this.item.isOwner()) return []
    const isFriend = isSet(this.item.isFriend)
    const isRequestSent = !isFriend && isSet(this.item.isSentRequest)
    const isRequestReceived = !isFriend && !isRequestSent && isSet(this.item.isSentRequestBy)
    const isStranger = !isFriend && !isRequestSent && !isRequestReceived
    return [
      {
        text: 'Send message',
        run: () => this.goToPage(this.messageAddress),
        show: isFriend && findScreenAddress(this.messageAddress),
      },
      { text: 'Remove Friend', run: () => this.changeRelation('remove'), show: isFriend, destructive: true },
      { text: 'Cancel Request', run: () => this.changeRelation('cancel'), show: isRequestSent },
      { text: 'Accept Friend Request', run: () => this.changeRelation('accept'), show: isRequestReceived },
      { text: 'Deny Friend Request', run: () => this.changeRelation('deny'), show: isRequestReceived },
      { text: 'Add Friend', run: () => this.changeRelation('add'), show: isStranger },
    ]
  }
}
