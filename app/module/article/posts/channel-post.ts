import { Model } from '@/global/base/item/model'
import { type Flag, isSet, readText, type Text } from '@/global/request/values'

/** What articles, quotes and the pictures of the vision board have in common. The site has one name for all of them. */
export class ChannelPost extends Model {
  override idAttribute = 'id'
  override sModelType = 'channel_post'

  declare title?: Text
  declare photo?: string
  /** The day as the site writes it. */
  declare timestamp?: Text
  declare is_save?: Flag

  override getTitle(): string {
    return readText(this.title)
  }
  override isSaved(): boolean {
    return isSet(this.is_save)
  }
}
