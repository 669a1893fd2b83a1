import { Model } from '@/global/base/item/model'
import { type Id, readText, type Text } from '@/global/request/values'

export class PressdeckArticle extends Model {
  override idAttribute = 'iArticleId'
  override sModelType = 'pressdeck_content'

  declare iArticleId?: Id
  /** The article's text, as markup. The summary is markup, too. */
  declare sContent?: Text
  /** The fields of the `PressdeckFeed` that the article is from. */
  declare aFeed?: object | null

  getContent(): string {
    return readText(this.sContent)
  }
}
