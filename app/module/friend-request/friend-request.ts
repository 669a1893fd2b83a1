import { Model } from '@/global/base/item/model'
import { readText } from '@/global/request/values'

/** A friend request. Its id and its name are those of the member who has sent it. */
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
