import { Model } from '@/global/base/item/model'
import {
  type Count,
  firstText,
  type Flag,
  type Id,
  isSet,
  readInteger,
  readList,
  readText,
  type Text,
} from '@/global/request/values'
import { dropBlankMarkup } from '@/global/text/edited'
import { Photo } from '@/module/photo/photo'

/** A classified ad, which the app also calls a listing. Not related to the class `Listing` in another package. */
export class Classified extends Model {
  override idAttribute = 'iListingId'
  override sModelType = 'classified'

  declare iListingId?: Id
  /** The description, as markup. */
  declare sBody?: Text
  /** The values of the fields that the site has added to all listings, as markup. */
  declare sCustomContent?: Text
  declare fPrice?: Count
  /** The price with its currency, ready to be shown. */
  declare sFullPrice?: Text
  declare sLocation?: Text
  declare bIsClosed?: Flag
  declare bCanUploadPhoto?: Flag
  declare sCategory?: Text
  declare iCategoryId?: Count
  declare aPhotos?: object[] | false | null
  declare sFullPhotoUrl?: string
  declare sViewPrivacy?: Text
  declare sCommentPrivacy?: Text
  declare auth?: { view?: Text; comment?: Text } | null

  override getImageSrc(): string {
    return firstText(this.sFullPhotoUrl, this.sPhotoUrl)
  }
  getBody(): string {
    return firstText(this.sBody, this.sDescription)
  }
  getCustomContent(): string {
    return dropBlankMarkup(this.sCustomContent)
  }
  getPrice(): number {
    return parseFloat(readText(this.fPrice)) || 0
  }
  getFullPrice(): string {
    return readText(this.sFullPrice)
  }
  getLocation(): string {
    return readText(this.sLocation)
  }
  getCategory(): string {
    return readText(this.sCategory)
  }
  getCategoryId(): number {
    return readInteger(this.iCategoryId)
  }
  getPhotos(): Photo[] {
    return readList(this.aPhotos).map(photo => Photo.from(photo))
  }
  getPrivacy(): string {
    return firstText(this.sViewPrivacy, this.auth?.view)
  }
  getCommentPrivacy(): string {
    return firstText(this.sCommentPrivacy, this.auth?.comment)
  }
  isClosed(): boolean {
    return isSet(this.bIsClosed)
  }
  canUploadPhoto(): boolean {
    return isSet(this.bCanUploadPhoto)
  }
}
