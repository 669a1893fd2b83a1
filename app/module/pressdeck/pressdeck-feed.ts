import { Model } from '@/global/base/item/model'
import { type Flag, type Id, isSet, readList, readText, type Text } from '@/global/request/values'
import { t } from '@/global/language/language'
import { PressdeckArticle } from './pressdeck-article'

/** A news feed of another site. The Press Deck shows members the articles of many such feeds. */
export class PressdeckFeed extends Model {
  override idAttribute = 'iFeedId'
  /** The type of a feed on the site. It has nothing to do with the feed's category, which is `sCategoryTitle`. */
  override sModelType = 'pressdeck_category'

  declare iFeedId?: Id
  declare imgIcon?: string
  declare sCategoryTitle?: Text
  /** The feed's latest articles. */
  declare aTopContents?: object[] | false | null
  declare bIsSubscribe?: Flag

  getCategory(): string {
    return readText(this.sCategoryTitle) || t('Other')
  }
  getTopContent(): PressdeckArticle[] {
    return readList(this.aTopContents).map(article => PressdeckArticle.from(article))
  }
  isSubscribed(): boolean {
    return isSet(this.bIsSubscribe)
  }
}
