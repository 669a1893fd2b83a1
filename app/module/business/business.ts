import { Model } from '@/global/base/item/model'
import {
  type Count,
  type Flag,
  firstText,
  type Id,
  readList,
  readText,
  readTexts,
  type Text,
} from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'

/**
 * The page of a business. All pages have members, followers and reviews. The package that the owner has paid for
 * decides about the rest, such as photos and videos.
 */
export class Business extends Model {
  override idAttribute = 'iBusinessId'
  override sModelType = 'vtbusinesspages_business'

  declare iBusinessId?: Id
  declare sFullPhotoUrl?: string
  declare sShortDesc?: Text
  declare sCategory?: Text
  /** The categories of the business, each as a list of names that begins with the topmost one: ["Food", "Bakeries"]. */
  declare aFullCategory?: Text[][] | false | null
  declare sLocation?: Text
  declare aLocations?: { sLocationTitle?: Text; sLocation?: Text }[] | false | null
  /** The number of employees. */
  declare iSize?: Count
  declare sStatus?: Text
  declare sClaimingStatus?: Text
  declare aCoverPhotos?: { sPhotoUrl?: string }[] | false | null
  declare aOperatingHours?: { sDay?: Text; sFrom?: Text; sTo?: Text }[] | false | null
  declare aFounders?: { id?: Id; title?: Text }[] | false | null
  declare aWebAddress?: Text[] | false | null
  declare aPhone?: Text[] | false | null
  declare aFax?: Text[] | false | null
  declare sEmail?: Text
  /** The kinds of content that this page may have, such as "video" or "event". */
  declare aAvailableModules?: string[] | false | null

  // The package that the owner has paid for. Its dates are Unix times.
  declare sPackageName?: Text
  declare sExpireDate?: Count
  declare sApprovedDate?: Count
  declare sLastPaymentDate?: Count
  declare bIsFeatured?: Flag
  declare sFeatureExpirationDate?: Count

  declare iTotalReview?: Count
  declare iTotalMember?: Count
  declare iTotalFollow?: Count
  declare iTotalPhotos?: Count
  declare iTotalVideos?: Count
  declare iTotalTopic?: Count
  declare iTotalEvents?: Count
  declare iTotalMusicPlaylist?: Count
  // Songs and albums from Tunehall, the site's music catalogue.
  declare iTotalVMSong?: Count
  declare iTotalVMAlbum?: Count

  declare bCanClaim?: Flag
  declare bIsClaiming?: Flag
  declare bIsInvited?: Flag
  /** The member has asked to be invited. */
  declare bIsSentRequest?: Flag
  declare bCanRequest?: Flag
  declare bCanJoin?: Flag
  declare bCanLeave?: Flag
  declare bIsRequireApproval?: Flag
  declare bCanFollow?: Flag
  declare bIsFollowing?: Flag
  declare bCanFavourite?: Flag
  declare bIsFavourite?: Flag
  declare bCanInvite?: Flag
  declare bCanCheckin?: Flag
  declare bCanReport?: Flag
  declare bCanMessageOwner?: Flag
  declare bCanOpenClose?: Flag
  declare bCanReview?: Flag
  declare bCanUploadPhoto?: Flag
  declare bCanCreateVideo?: Flag
  declare bCanCreateEvent?: Flag
  declare bCanCreateTopic?: Flag

  /** The address of the business page, or of a screen below it, such as one of its tabs. */
  getPageAddress(...path: string[]): string {
    return toAddress('vtbusinesspages', 'business', this.getId(), ...path)
  }

  hasModule(name: string): boolean {
    return readTexts(this.aAvailableModules).includes(name)
  }
  hasContact(): boolean {
    return [this.aWebAddress, this.aPhone, this.aFax, [this.sEmail]].some(list => readTexts(list).length > 0)
  }
  hasStatus(status: string): boolean {
    return readText(this.sStatus) === status
  }
  /** Whether the member can still delete their claim to the page. Approved claims can't be deleted. */
  canDeleteClaim(): boolean {
    return readText(this.sClaimingStatus) !== 'approved'
  }
  getLargeImageSrc(): string {
    return firstText(this.sFullPhotoUrl, this.sPhotoUrl)
  }
  getCovers(): string[] {
    return readTexts(readList(this.aCoverPhotos).map(({ sPhotoUrl }) => sPhotoUrl))
  }
}
