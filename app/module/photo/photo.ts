import { Model } from '@/global/base/item/model'
import { firstText, type Flag, type Id, isSet } from '@/global/request/values'
import { createEvent } from '@/global/events'
import { toAddress } from '@/global/navigation/address'
import { plainText } from '@/global/text/markup'

/** What a photo belongs to, and is shown among. */
export interface PhotoParent {
  iParentId?: Id
  sParentType?: string
}

/** What opens a photo with its neighbours: a row of a grid, or an attachment. */
export interface PhotoLink extends PhotoParent {
  iPhotoId?: Id
  iAlbumId?: Id
  sModelType?: string
  sFullPhotoUrl?: string
}

/** Without a parent it's the album. −1 stands for all photos of the site. */
export const getParentId = ({ iParentId, iAlbumId }: PhotoLink): Id => iParentId || iAlbumId || 0

/** Tells the id of a photo that is gone, to whatever still shows it. */
export const photoDeleted = createEvent<Id>()

export class Photo extends Model {
  override idAttribute = 'iPhotoId'
  override sModelType = 'album_photo'
  sParentType = 'album'
  iParentId: Id = 0

  declare iPhotoId?: Id
  declare iAlbumId?: Id
  declare sFullPhotoUrl?: string
  /** It's the picture of the item that the photos belong to. */
  declare bIsMainPhoto?: Flag

  override getUrl(): string {
    return toAddress('photos', this.sParentType, getParentId(this), this.getType(), this.getId())
  }
  override getImageSrc(): string {
    return firstText(this.UserProfileImg_Url, this.sPhotoUrl)
  }

  /** Nothing, if nobody has named it: the site then has the file's name as its title. */
  getCaption(): string {
    const title = plainText(this.getTitle())
    return /^\S+\.(jpe?g|png|gif|webp|heic)$/i.test(title) ? '' : title
  }

  isMainPhoto(): boolean {
    return isSet(this.bIsMainPhoto)
  }
}
