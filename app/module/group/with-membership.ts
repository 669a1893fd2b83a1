import { Model } from '@/global/base/item/model'
import { type Flag, type Id, isSet } from '@/global/request/values'

/**
 * The base of `Group` and `GroupMember`, with the relation between a group and a member. In a `Group`, that's the signed-in
 * member's own relation to it.
 */
export class WithMembership extends Model {
  declare actions?: {
    iGroupId?: Id
    bIsOwner?: Flag
    bIsMember?: Flag
    bIsNeedApprove?: Flag
    bOfficer?: Flag
    bIsInvited?: Flag
    bRequestedMembership?: Flag
  } | null

  isMember(): boolean {
    return isSet(this.actions?.bIsMember)
  }
  /** The owner has to approve new members. */
  isNeedApprove(): boolean {
    return isSet(this.actions?.bIsNeedApprove)
  }
  isOfficer(): boolean {
    return isSet(this.actions?.bOfficer)
  }
  isInvited(): boolean {
    return isSet(this.actions?.bIsInvited)
  }
  isRequestedMembership(): boolean {
    return isSet(this.actions?.bRequestedMembership)
  }
}
