import { Model } from '@/global/base/item/model'
import { type Id, readText, type Text } from '@/global/request/values'
import { readPicture } from '@/global/device/browser'

export class PressdeckArticle extends Model {
  override idAttribute = 'iArticleId'
  override sModelType = 'pressdeck_content'

  declare iArticleId?: Id
  /** Markup, as the summary is. */
  declare sContent?: Text
  declare aFeed?: object | null

  override getImageSrc(): string {
    return readPicture(this.sPhotoUrl) ?? ''
  }
  getContent(): string {
    return readText(this.sContent)
  }
}
