import { isSet } from '@/global/request/values'
import { WithMembership } from '../with-membership'

/** A member of a group, or somebody who was invited or has asked to join. */
export class GroupMember extends WithMembership {
  override idAttribute = 'iUserId'
  override sModelType = 'user'

  /** Whether this member owns the group. */
  override isOwner(): boolean {
    return isSet(this.actions?.bIsOwner)
  }
}
