import { Model } from '@/global/base/item/model'
import { type Count, type Flag, type Id, isSet, readInteger, readText, type Text } from '@/global/request/values'

/** An entry of a member's blog. */
export class Blog extends Model {
  override idAttribute = 'iEntryId'
  override sModelType = 'blog'

  declare iEntryId?: Id
  /** Markup, like the shorter description that lists show. */
  declare sBody?: Text
  declare sCategory?: Text
  declare iCategoryId?: Count
  declare bIsDraft?: Flag
  declare bIsApproved?: Flag
  /** The member is subscribed to all entries of the author, not only to this one. */
  declare bIsSubscribed?: Flag
  declare iTotalView?: Count

  getCategory(): string {
    return readText(this.sCategory)
  }
  getBody(): string {
    return readText(this.sBody)
  }
  getTotalView(): number {
    return readInteger(this.iTotalView)
  }
  isDraft(): boolean {
    return isSet(this.bIsDraft)
  }
  isApproved(): boolean {
    return isSet(this.bIsApproved)
  }
  isSubscribe(): boolean {
    return isSet(this.bIsSubscribed)
  }
  canPublish(): boolean {
    return this.isOwner() && this.isDraft()
  }
}
