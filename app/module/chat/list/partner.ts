import { Model } from '@/global/base/item/model'
import { firstText, type Id, type Text } from '@/global/request/values'

/** Somebody whom the member can chat with. The three kinds of chat have different names for the same fields. */
export class ChatPartner extends Model {
  override idAttribute = 'iItemId'
  override sModelType = 'user'

  declare iItemId?: Id
  declare user_id?: Id
  declare full_name?: Text
  declare sImage?: string
  declare avatar?: string
  declare sStatus?: Text
  declare status?: Text
  /** What the partner is using now, as the server words it, such as "Mobile". */
  declare agent?: Text

  override getId(): Id {
    return this.iItemId || this.user_id || this.iUserId
  }
  override getTitle(): string {
    return firstText(this.sFullName, this.full_name, this.sTitle)
  }
  override getImageSrc(): string {
    return firstText(this.sImage, this.avatar, this.sPhotoUrl)
  }
  getStatus(): string {
    return firstText(this.sStatus, this.status) || 'offline'
  }
}
