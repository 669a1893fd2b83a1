import { isSet } from '@/global/request/values'
import { Related } from '../related'

/** A member of a group, or somebody who was invited or has asked to join. */
export class GroupMember extends Related {
  override idAttribute = 'iUserId'
  override sModelType = 'user'

  /** Whether this member owns the group. */
  override isOwner(): boolean {
    return isSet(this.actions?.bIsOwner)
  }
}
