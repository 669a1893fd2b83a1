import { isSet } from '@/global/request/values'
import { Related } from '../related'

/** A member of a group, or somebody who wants to be one. */
export class GroupMember extends Related {
  override idAttribute = 'iUserId'
  override sModelType = 'user'

  /** Whether they own the group. */
  override isOwner(): boolean {
    return isSet(this.actions?.bIsOwner)
  }
}
