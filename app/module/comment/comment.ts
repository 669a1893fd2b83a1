import { Model } from '@/global/base/item/model'
import { readText, type Text } from '@/global/request/values'

/** A comment on any item. Its author is always in the field `user`. */
export class Comment extends Model {
  override idAttribute = 'iCommentId'
  override sModelType = 'activity_comment'
  declare sContent?: Text
  /** The member has added this comment since the list was opened. */
  declare isPosted?: boolean

  getContent(): string {
    return readText(this.sContent)
  }
  override getPosterId() {
    return this.user?.id
  }
  override getPosterTitle(): string {
    return readText(this.user?.title)
  }
  override getPosterImageSrc(): string {
    return this.user?.img || ''
  }
}
