import { Model } from '@/global/base/item/model'
import { type Flag, isSet, readText, type Text } from '@/global/request/values'

/** The base class of articles, quotes and pictures on the vision board. The site has one type for all of them. */
export class ChannelPost extends Model {
  override idAttribute = 'id'
  override sModelType = 'channel_post'

  declare title?: Text
  declare photo?: string
  /** The date as a text, formatted by the site. */
  declare timestamp?: Text
  declare is_save?: Flag

  override getTitle(): string {
    return readText(this.title)
  }
  override isSaved(): boolean {
    return isSet(this.is_save)
  }
}
