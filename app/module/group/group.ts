import type { Person } from '@/global/base/item/model'
import {
  type Count,
  firstText,
  type Flag,
  type Id,
  isSet,
  readList,
  readText,
  type Text,
} from '@/global/request/values'
import { WithMembership } from './with-membership'

export class Group extends WithMembership {
  override idAttribute = 'iGroupId'

  declare iGroupId?: Id
  declare sCategory?: Text
  declare sGroupImageUrl?: string
  declare sFullPhotoUrl?: string
  declare aMembers?: Person[] | false | null
  /** Some of the group's photos. They have the same fields as a person. */
  declare aPhotos?: Person[] | false | null
  declare iTotalMember?: Count
  /** The number of people who were invited or have asked to join. */
  declare iTotalGuest?: Count
  declare iTotalPhoto?: Count
  declare iTotalEvent?: Count
  declare iTotalTopic?: Count
  /** The numbers of its songs and albums in Tunehall. */
  declare iTotalVMSong?: Count
  declare iTotalVMAlbum?: Count
  /** "group" or "advgroup": the site has two group modules, and the group belongs to one of them. */
  declare sModule?: string
  declare bCanInvite?: Flag
  declare bCanUploadPhoto?: Flag
  declare bCanCreateEvent?: Flag
  declare bCanCreateTopic?: Flag

  /** Returns "group" also for groups of the module "advgroup". */
  override getType(): string {
    return 'group'
  }
  override getImageSrc(): string {
    return firstText(this.sPhotoUrl, this.sGroupImageUrl)
  }
  getCategory(): string {
    return readText(this.sCategory)
  }
  getMembers(): Person[] {
    return readList(this.aMembers)
  }
  getPhotos(): Person[] {
    return readList(this.aPhotos)
  }

  canInvite(): boolean {
    return isSet(this.bCanInvite)
  }
  canAddPhoto(): boolean {
    return isSet(this.bCanUploadPhoto)
  }
  canAddEvent(): boolean {
    return isSet(this.bCanCreateEvent)
  }
}
