import { Model } from '@/global/base/item/model'
import { type Flag, type Id, isSet, readText, readTexts, type Text } from '@/global/request/values'

/** A post in a topic: the one that started the topic, or a reply. */
export class TopicPost extends Model {
  override idAttribute = 'iPostId'

  declare iPostId?: Id
  declare iTopicId?: Id
  declare sBody?: Text
  declare sCreationDate?: Text
  declare aImageUrls?: string[] | false | null
  declare bCanEditPost?: Flag
  declare bCanDeletePost?: Flag

  /** The text, as markup. */
  getBody(): string {
    return readText(this.sBody)
  }
  /** The date, as a text that the site has formatted. */
  getCreationDate(): string {
    return readText(this.sCreationDate)
  }
  /** The site sends a list of photos or a single one. If it sends both, the list counts. */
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
