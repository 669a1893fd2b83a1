import { isSet } from '@/global/base/item/values'
import { Related } from '../relation'

/** Somebody in a group, or at its door. */
export class GroupMember extends Related {
  override idAttribute = 'iUserId'
  override sModelType = 'user'

  /** Of the group, that is. */
  override isOwner(): boolean {
    return isSet(this.actions?.bIsOwner)
  }
}
