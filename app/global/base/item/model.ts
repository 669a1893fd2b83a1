import dayjs from 'dayjs'
import { getReactiveNow } from '@/global/device/state'
import { reactive } from 'vue'
import { $site } from '@/settings/site'
import { $viewer } from '@/global/session/viewer'
import { dropBlankMarkup } from '@/global/text/edited'
import { fieldsReceived, markReceivedFields, renewRecord } from '@/global/request/records'
import {
  type Count,
  type Flag,
  firstText,
  type Id,
  isSameId,
  isSet,
  readInteger,
  readList,
  readText,
  type Text,
} from '@/global/request/values'

/** A member, group or page as part of another item, for example as its author. */
export interface Person {
  id?: Id
  type?: string
  title?: Text
  img?: string
}

/**
 * The base class of all items, such as posts, members and videos. A record has the fields of the server's response, and the
 * methods that all items have in common. Each class names the field of its id and its type, and declares the fields that it
 * uses. Screens change records in place.
 *
 *     class Video extends Model {
 *       override idAttribute = 'iVideoId'
 *       override sModelType = 'video'
 *       declare sDuration?: string
 *     }
 *     const video = Video.from(reply)
 */
export class Model {
  idAttribute = ''
  sModelType = ''
  bShowRate: Flag = false
  bCanView: Flag = true
  bCanComment: Flag = true
  bCanDelete: Flag = false
  bCanEdit: Flag = false

  declare id?: Id
  declare iId?: Id
  declare bCanShare?: Flag
  declare bCanLike?: Flag
  declare bCanDislike?: Flag
  declare bCanPostComment?: Flag
  declare bIsLiked?: Flag
  declare bIsDisliked?: Flag
  declare bShowDislikeUsers?: Flag
  declare bCanRate?: Flag
  declare bIsRating?: Flag
  declare iTotalLike?: Count
  declare iTotalDislike?: Count
  declare iTotalComment?: Count
  declare iTotalShare?: Count
  declare fRating?: Count
  declare aUserLike?: object[]
  declare aLikes?: object[]
  declare aUserDislike?: object[]
  declare aDislikes?: object[]
  declare sTitle?: Text
  declare sDescription?: Text
  declare sPhotoUrl?: string
  declare sHref?: string
  declare iTimeStamp?: Count
  declare iTimestamp?: Count

  // The author. Which of these fields a response has depends on the request.
  declare user?: Person | null
  declare iUserId?: Id
  declare iSenderId?: Id
  declare iOwnerId?: Id
  declare sFullName?: Text
  declare sFullname?: Text
  declare sOwnerName?: Text
  declare sUserName?: Text
  declare sUserImage?: string
  declare sUserImageUrl?: string
  declare sOwnerImage?: string
  declare sOwnerImageUrl?: string
  declare UserProfileImg_Url?: string
  declare sUserPhoto?: string

  /** True while an action on this item is being sent. */
  declare isProcessing?: boolean

  /**
   * Creates a reactive record with the fields of all `layers`. Later ones win, but no field replaces a method: if a
   * response has a field `canEdit`, the record still has its method `canEdit()`.
   */
  static from<T extends Model>(this: new () => T, ...layers: (object | null | undefined)[]): T {
    // The record is filled before it's made reactive, because that's four times as fast, and a list can have thousands.
    const record = new this()
    for (const layer of layers) copyFieldsTo(record, layer)
    return reactive(record) as T
  }

  /** Updates only the fields that the response contains. */
  merge(reply?: object | null): this {
    const fields = { ...reply }
    markReceivedFields(this, fields)
    // A listener adds the member's pending changes to `fields`, so that these stay visible.
    fieldsReceived.emit({ record: this, fields })
    return copyFieldsTo(this, fields)
  }
  /** Updates the record with a complete response: fields that the server no longer sends are removed. */
  replaceFields(reply: object): this {
    // The id and the type stay if the response lacks them. The screen may have set them, for example from its address.
    const { idAttribute, sModelType } = this
    const known = { [idAttribute]: this[idAttribute as keyof this], sModelType }
    const fresh = new (this.constructor as new () => this)()
    return renewRecord(this, copyFieldsTo(fresh, { ...known, ...reply }))
  }

  getId(): Id {
    return ((this as Record<string, unknown>)[this.idAttribute] as Id) || this.iId || this.id
  }
  getType(): string {
    return this.sModelType
  }
  /** Identifies the item in requests that work with any type of item. */
  getReference() {
    return { iItemId: this.getId(), sItemType: this.getType() }
  }
  /** Identifies the item among all types. */
  cacheKey(): string {
    return this.getType() + this.getId()
  }

  canView(): boolean {
    return isSet(this.bCanView)
  }
  canEdit(): boolean {
    return isSet(this.bCanEdit)
  }
  canDelete(): boolean {
    return isSet(this.bCanDelete)
  }
  /** Allowed unless the server forbids it. */
  canShare(): boolean {
    return isSet(this.bCanShare ?? true)
  }
  canLike(): boolean {
    return this.canView() && isSet(this.bCanLike)
  }
  canDislike(): boolean {
    return this.canView() && isSet(this.bCanDislike)
  }
  canComment(): boolean {
    return this.canView() && (isSet(this.bCanComment) || isSet(this.bCanPostComment))
  }
  /** Whether the member can react to the item in any way. */
  hasCoreAction(): boolean {
    return this.canShare() || this.canLike() || this.canDislike() || this.canComment() || this.showRate()
  }

  /** Whether the item's rating is shown. */
  showRate(): boolean {
    return isSet(this.bShowRate)
  }
  canRate(): boolean {
    return isSet(this.bCanRate)
  }
  isRated(): boolean {
    return isSet(this.bIsRating)
  }
  getRateNumber(): number {
    return Math.round((parseFloat(String(this.fRating)) || 0) * 10) / 10
  }

  /** Whether the member can keep the item in a list of saved ones. Most types have none. */
  canSave(): boolean {
    return false
  }
  isSaved(): boolean {
    return false
  }

  isLiked(): boolean {
    return isSet(this.bIsLiked)
  }
  getTotalLike(): number {
    return readInteger(this.iTotalLike)
  }
  getLikedList(): object[] {
    return readList(this.aUserLike || this.aLikes)
  }
  isDisliked(): boolean {
    return isSet(this.bIsDisliked)
  }
  getTotalDislike(): number {
    return readInteger(this.iTotalDislike)
  }
  getDislikedList(): object[] {
    return readList(this.aUserDislike || this.aDislikes)
  }
  getTotalComment(): number {
    return readInteger(this.iTotalComment)
  }

  getUrl(): string {
    return `#/app/${this.getType()}/${this.getId()}`
  }
  getSocialShareUrl(): string {
    return this.sHref || $site.getSiteUrl(`${this.getType()}/${this.getId()}`)
  }

  /** Titles and descriptions are markup: draw them with the components for rich text. */
  getTitle(): string {
    return readText(this.sTitle)
  }
  getDescription(): string {
    return dropBlankMarkup(this.sDescription)
  }
  getImageSrc(): string {
    return this.sPhotoUrl || ''
  }

  getPosterId(): Id {
    return this.iUserId || this.iSenderId || this.iOwnerId || this.user?.id
  }
  /** To be compared along with `getPosterId`, because a group and a member may have the same id. */
  getPosterType(): string {
    return (isSameId(this.user?.id, this.getPosterId()) && this.user?.type) || 'user'
  }
  /** The page of the author, or of the group in whose name a member has posted. */
  getPosterUrl(): string | undefined {
    const id = this.user?.id || this.getPosterId()
    return id ? `#/app/${this.user?.type || 'user'}/${id}` : undefined
  }
  getPosterTitle(): string {
    return firstText(this.sFullName, this.sFullname, this.sOwnerName, this.sUserName, this.user?.title)
  }
  /** The profile picture of the author. */
  getPosterImageSrc(): string {
    return firstText(
      this.sUserImage,
      this.sUserImageUrl,
      this.sOwnerImage,
      this.sOwnerImageUrl,
      this.UserProfileImg_Url,
      this.sUserPhoto,
      this.user?.img,
    )
  }
  isOwner(): boolean {
    return this.getPosterType() === 'user' && $viewer.is(this.getPosterId())
  }

  /** In milliseconds. The server sends seconds. */
  getTimestamp(): number {
    return (Number(this.iTimeStamp) || Number(this.iTimestamp) || 0) * 1000
  }
  /** For example "2 hours ago", or empty without a time. Never "in 2 hours", even if the phone's clock is slow. */
  fromNow(): string {
    const now = getReactiveNow()
    const time = this.getTimestamp()
    return time ? dayjs(Math.min(time, now.getTime())).from(now) : ''
  }
}

function copyFieldsTo<T extends Model>(record: T, layer?: object | null): T {
  const fields = record as Record<string, unknown>
  for (const [field, value] of Object.entries(layer ?? {})) {
    if (field !== '__proto__' && typeof fields[field] !== 'function') fields[field] = value
  }
  return record
}
