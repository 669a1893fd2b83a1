import { Model } from '@/global/base/item/model'
import { readText } from '@/global/request/values'

/** A friend request, as the member who has sent it: the id and the name are theirs. */
export class FriendRequest extends Model {
  override idAttribute = 'iResourceId'
  override sModelType = 'user'

  override getTitle(): string {
    return readText(this.sFullName)
  }
  override getImageSrc(): string {
    return this.UserProfileImg_Url || ''
  }
}
