import { type ItemAction, type ItemRequest, ItemController } from '@/global/base/item/item-controller'
import type { ListController } from '@/global/base/list/list-controller'
import { readInteger } from '@/global/request/values'
import type { English } from '@/global/language/language'
import type { Group } from '../group'
import type { GroupMember } from './member'

/** What a group's owner can do with a member, or with somebody who was invited or has asked to join. */
export class GroupMemberActions extends ItemController<GroupMember> {
  constructor(
    item: GroupMember,
    private readonly group: Group,
    private readonly list: ListController<GroupMember>,
  ) {
    super(item)
  }

  override getActions(): ItemAction[] {
    const { item } = this
    if (item.isMember()) {
      const remove = 'Are you sure you want to remove this member from the group?'
      const demote = 'Are you sure you want to demote this member from officer?'
      const promote = 'Are you sure you want to promote this member to officer?'
      return [
        { text: 'Remove', ...this.getMemberRequest('group/remove', remove, 'iTotalMember'), destructive: true },
        item.isOfficer()
          ? { text: 'Demote officer', ...this.getMemberRequest('group/demote', demote) }
          : { text: 'Make officer', ...this.getMemberRequest('group/promote', promote) },
      ]
    }
    const cancel = 'Would you like to cancel this membership request?'
    const reject = this.getMemberRequest('group/reject', cancel, 'iTotalGuest')
    if (item.isRequestedMembership()) {
      const approve = 'Would you like to approve this membership request?'
      return [
        { text: 'Accept Request', ...this.getMemberRequest('group/approve', approve, 'iTotalGuest') },
        { text: 'Deny Request', ...reject },
      ]
    }
    return item.isInvited() ? [{ text: 'Remove Invitation', ...reject }] : []
  }

  /**
   * If the request takes this person off a list, `removedFrom` is the group's field with the length of that list, which then
   * goes down by one.
   */
  private getMemberRequest(api: string, ask: English, removedFrom?: 'iTotalMember' | 'iTotalGuest'): ItemRequest {
    const { group, list, item } = this
    const next = () => {
      if (!removedFrom) return
      const wasListed = list.remove(item.getId())
      if (wasListed) group[removedFrom] = Math.max(readInteger(group[removedFrom]) - 1, 0)
    }
    return { api, ask, data: { iGroupId: group.getId() }, toast: false, next }
  }
}
