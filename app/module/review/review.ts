import { Model } from '@/global/base/item/model'
import { type Count, type Id, readInteger, readText, type Text } from '@/global/request/values'

/** A member's review of a business page or a listing. */
export class Review extends Model {
  override idAttribute = 'iReviewId'

  declare iReviewId?: Id
  declare iRateValue?: Count
  /** Markup. */
  declare sContent?: Text

  getContent(): string {
    return readText(this.sContent)
  }
  getRateValue(): number {
    return readInteger(this.iRateValue)
  }
}
