import { Model } from '@/global/base/item/model'
import { type Count, type Id, readInteger, readList, readText, type Text } from '@/global/request/values'

export class Forum extends Model {
  override idAttribute = 'iForumId'
  override sModelType = 'forum'

  declare iForumId?: Id
  declare sForumTitle?: Text
  declare iTopicCount?: Count
  declare iPostCount?: Count

  override getTitle(): string {
    return readText(this.sForumTitle)
  }
  getTotalTopic(): number {
    return readInteger(this.iTopicCount)
  }
  getTotalPost(): number {
    return readInteger(this.iPostCount)
  }
}

export class Category extends Model {
  override idAttribute = 'iCategoryId'
  override sModelType = 'forum_category'

  declare iCategoryId?: Id
  declare iForumCount?: Count
  declare aForums?: object[] | false | null

  /** The site's own count, which includes forums that the member isn't allowed to see. */
  getTotalForum(): number {
    return readInteger(this.iForumCount)
  }
  getForums(): Forum[] {
    return readList(this.aForums).map(forum => Forum.from(forum))
  }
}
