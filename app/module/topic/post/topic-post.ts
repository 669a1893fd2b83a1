import { Model } from '@/global/base/item/model'
import { type Flag, type Id, isSet, readText, readTexts, type Text } from '@/global/request/values'

/** What somebody wrote in a topic. */
export class TopicPost extends Model {
  override idAttribute = 'iPostId'

  declare iPostId?: Id
  declare iTopicId?: Id
  declare sBody?: Text
  declare sCreationDate?: Text
  declare aImageUrls?: string[] | false | null
  declare bCanEditPost?: Flag
  declare bCanDeletePost?: Flag

  /** Markup. */
  getBody(): string {
    return readText(this.sBody)
  }
  /** As the site writes it. */
  getCreationDate(): string {
    return readText(this.sCreationDate)
  }
  /** Several win over the single one. */
  getPhotos(): string[] {
    const several = readTexts(this.aImageUrls)
    return several.length || !this.sPhotoUrl ? several : [this.sPhotoUrl]
  }
  override canEdit(): boolean {
    return isSet(this.bCanEditPost)
  }
  override canDelete(): boolean {
    return isSet(this.bCanDeletePost)
  }
}
