import { Model } from '@/global/base/item/model'
import { firstText, type Flag, type Id, isSet, readText, type Text } from '@/global/request/values'
import { createEvent } from '@/global/events'
import { toAddress } from '@/global/navigation/address'
import { plainText } from '@/global/text/markup'

/** The item that a photo belongs to, such as an album or a group. The viewer shows the photo among this item's photos. */
export interface PhotoParent {
  /** -1 stands for the whole site, and the viewer shows the photos of all members. */
  iParentId?: Id
  sParentType?: string
}

/** What the viewer needs to open a photo among its neighbours. Rows of a grid and attachments of posts have it. */
export interface PhotoLink extends PhotoParent {
  iPhotoId?: Id
  iAlbumId?: Id
  sModelType?: string
  sFullPhotoUrl?: string
}

/** The id of the photo's parent, or else of its album. */
export const getParentId = ({ iParentId, iAlbumId }: PhotoLink): Id => iParentId || iAlbumId || 0

/** Until somebody enters a title for a photo, the site sends the name of its file. */
export const isFileName = (title: Text): boolean => /^\S+\.(jpe?g|png|gif|webp|heic)$/i.test(readText(title))

/** Emitted with the id of a deleted photo, so that all lists and posts that still show the photo remove it. */
export const photoDeleted = createEvent<Id>()

export class Photo extends Model {
  override idAttribute = 'iPhotoId'
  override sModelType = 'album_photo'
  sParentType = 'album'
  iParentId: Id = 0

  declare iPhotoId?: Id
  declare iAlbumId?: Id
  declare sFullPhotoUrl?: string
  /** This photo is the main picture of the item that it belongs to. */
  declare bIsMainPhoto?: Flag

  override getUrl(): string {
    return toAddress('photos', this.sParentType, getParentId(this), this.getType(), this.getId())
  }
  override getImageSrc(): string {
    // Some responses have the photo's address in this field, which usually holds the author's profile picture.
    return firstText(this.UserProfileImg_Url, this.sPhotoUrl)
  }

  /** The title, if somebody has entered one, else an empty text. */
  getEnteredTitle(): string {
    const title = plainText(this.getTitle())
    return isFileName(title) ? '' : title
  }

  isMainPhoto(): boolean {
    return isSet(this.bIsMainPhoto)
  }
}
