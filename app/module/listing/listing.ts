import { Model } from '@/global/base/item/model'
import {
  type Count,
  type Flag,
  type Id,
  isSet,
  readInteger,
  readList,
  readText,
  type Text,
} from '@/global/request/values'
import { unixFormat } from '@/global/text/dates'
import { dropBlankMarkup } from '@/global/text/edited'
import { toTitleCase } from '@/global/text/markup'

/**
 * Something that a member offers, with a price and perhaps an end date. Its poster is the seller. Classified ads, which
 * the app also calls listings, are in another package.
 */
export class Listing extends Model {
  override idAttribute = 'iListingId'
  override sModelType = 'vtlistings_listing'

  declare iListingId?: Id
  /** The price as a text with its currency. */
  declare sPrice?: Text
  declare sLocation?: Text
  declare fRateValue?: Count
  declare iTotalRate?: Count
  declare iTotalView?: Count
  /** How many listings the seller has. */
  declare iTotalListing?: Count
  declare sCategoryTitle?: Text
  declare sStatus?: Text
  declare sApprovedStatus?: Text
  declare iEndDate?: Count
  declare bIsExpired?: Flag
  declare sShortDesc?: Text
  declare sDesc?: Text
  /** What the seller has written about themselves. */
  declare sAboutUs?: Text
  declare bIsFollowing?: Flag
  declare bCanFollow?: Flag
  declare sSellerEmail?: Text
  declare sFullPhotoUrl?: string
  declare aPhoto?: { sFullPhotoUrl?: string }[] | false | null
  declare aVideo?: { iVideoId?: Id; sModelType?: string; sPhotoUrl?: string }[] | false | null
  declare bCanReview?: Flag
  declare bCanUploadPhotos?: Flag
  declare bCanUploadVideos?: Flag
  declare bCanCreateTopic?: Flag
  declare iTotalAlbums?: Count
  declare iTotalVideos?: Count
  declare iTotalTopics?: Count

  override getRateNumber(): number {
    return Math.round((parseFloat(readText(this.fRateValue)) || 0) * 10) / 10
  }
  override getDescription(): string {
    return dropBlankMarkup(this.sDesc)
  }
  getFullPrice(): string {
    return readText(this.sPrice)
  }
  getLocation(): string {
    // Without a location, the site sends "0".
    return isSet(this.sLocation) ? readText(this.sLocation) : ''
  }
  getCategory(): string {
    return readText(this.sCategoryTitle)
  }
  getTotalReview(): number {
    return readInteger(this.iTotalRate)
  }
  getTotalView(): number {
    return readInteger(this.iTotalView)
  }
  getTotalListing(): number {
    return readInteger(this.iTotalListing)
  }
  getListingStatus(): string {
    return toTitleCase(this.sStatus)
  }
  getApproveStatus(): string {
    return toTitleCase(this.sApprovedStatus)
  }
  /** Empty if the listing has no end date. */
  getExpireDate(): string {
    return unixFormat(this.iEndDate)
  }
  isExpired(): boolean {
    return isSet(this.bIsExpired)
  }
  isFollowing(): boolean {
    return isSet(this.bIsFollowing)
  }
  getPhotos() {
    return readList(this.aPhoto)
  }
  getVideos() {
    return readList(this.aVideo)
  }
}
