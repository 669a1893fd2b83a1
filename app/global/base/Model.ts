import dayjs from 'dayjs'
import { reactive } from 'vue'
import { $site } from '@/settings/site'
import { $viewer } from '@/global/session/viewer'

export type Id = number | string | undefined
/** The site sends flags as true, 1 or "1". */
export type Flag = boolean | number | string | null | undefined
type Count = number | string | null | undefined

export const whole = (value: unknown): number => parseInt(String(value), 10) || 0

/**
 * The base of every item: the site's reply laid over a class that names its id field and type and answers what any
 * screen asks of any item. Screens change records in place.
 *
 *     class Video extends Model {
 *       override idAttribute = 'iVideoId'
 *       override sModelType = 'video'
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
  declare user?: { id?: Id; title?: string; img?: string } | null

  declare bCanShare?: Flag
  declare bCanRate?: Flag
  declare bCanLike?: Flag
  declare bCanDislike?: Flag
  declare bCanPostComment?: Flag
  declare bIsLiked?: Flag
  declare bIsDisliked?: Flag
  declare bIsRating?: Flag
  declare iTotalLike?: Count
  declare iTotalDislike?: Count
  declare iTotalComment?: Count
  declare iTotalShare?: Count
  declare fRating?: Count
  declare sTitle?: string
  declare sDescription?: string
  declare sHref?: string
  declare isProcessingLike?: boolean;
  [field: string]: any

  /**
   * Makes a record that screens follow as it changes. Later layers win, but none replaces an operation: a field `canEdit`
   * in a reply is not ours.
   */
  static from<T extends Model>(this: new () => T, ...layers: (object | undefined)[]): T {
    return layers.reduce<T>((record, layer) => lay(record, layer), reactive(new this()) as T)
  }

  /** Lays a later reply over the record. */
  merge(reply?: object): this {
    return lay(this, reply)
  }

  getId(): Id {
    return this[this.idAttribute] || this.iId || this.id
  }
  getType(): string {
    return this.sModelType
  }
  cacheKey(): string {
    return this.getType() + this.getId()
  }

  canView(): boolean {
    return !!this.bCanView
  }
  canEdit(): boolean {
    return !!this.bCanEdit
  }
  canDelete(): boolean {
    return !!this.bCanDelete
  }
  /** A site that says nothing about sharing allows it. */
  canShare(): boolean {
    return this.bCanShare === undefined || this.bCanShare === null || !!this.bCanShare
  }
  canRate(): boolean {
    return !!this.bCanRate
  }
  canLike(): boolean {
    return this.canView() && !!this.bCanLike
  }
  canDislike(): boolean {
    return this.canView() && !!this.bCanDislike
  }
  canComment(): boolean {
    return this.canView() && !!(this.bCanComment || this.bCanPostComment)
  }
  hasCoreAction(): boolean {
    return this.canShare() || this.canLike() || this.canDislike() || this.canComment() || this.showRate()
  }

  showRate(): boolean {
    return !!this.bShowRate
  }
  isRated(): boolean {
    return !!this.bIsRating
  }
  getRateNumber(): number {
    return Math.round((parseFloat(String(this.fRating)) || 0) * 10) / 10
  }

  isLiked(): boolean {
    return !!this.bIsLiked
  }
  getTotalLike(): number {
    return whole(this.iTotalLike)
  }
  getLikedList(): any[] {
    return this.aUserLike || this.aLikes || []
  }
  isDisliked(): boolean {
    return !!this.bIsDisliked
  }
  getTotalDislike(): number {
    return whole(this.iTotalDislike)
  }
  getDislikedList(): any[] {
    return this.aUserDislike || this.aDislikes || []
  }
  /** Empty in place of 0, unlike the other counts. */
  getTotalShare(): number | '' {
    return whole(this.iTotalShare) || ''
  }
  getTotalComment(): number {
    return whole(this.iTotalComment)
  }

  getUrl(): string {
    return `#/app/${this.getType()}/${this.getId()}`
  }
  getCommentUrl(): string {
    return this.getUrl() + '/comment'
  }
  getSocialShareUrl(): string {
    return this.sHref || $site.getSiteUrl(`${this.getType()}/${this.getId()}`)
  }
  hasSocialShareUrl(): boolean {
    return !!this.getSocialShareUrl()
  }

  /** Titles and descriptions are markup: draw them with the components for rich text. */
  getTitle(): string {
    return this.sTitle || ''
  }
  getDescription(): string {
    return this.sDescription || ''
  }
  getImageSrc(): string {
    return this.sPhotoUrl || ''
  }

  getPosterId(): Id {
    return this.iUserId || this.iSenderId || this.iOwnerId || this.user?.id
  }
  getPosterType(): string {
    return 'user'
  }
  getPosterUrl(): string {
    return `#/app/${this.getPosterType()}/${this.getPosterId()}`
  }
  getPosterTitle(): string {
    return this.sFullName || this.sFullname || this.sOwnerName || this.sUserName || this.user?.title || ''
  }
  getPosterImageSrc(): string {
    return (
      this.sUserImage ||
      this.sUserImageUrl ||
      this.sOwnerImage ||
      this.sOwnerImageUrl ||
      this.UserProfileImg_Url ||
      this.sUserPhoto ||
      this.user?.img ||
      ''
    )
  }
  isOwner(): boolean {
    return $viewer.isKnown() && String(this.getPosterId()) === String($viewer.get('iUserId'))
  }

  /** Milliseconds, from the seconds on the wire. */
  getTimestamp(): number {
    return (Number(this.iTimeStamp) || Number(this.iTimestamp) || 0) * 1000
  }
  /** "2 hours"; with false "2 hours ago". */
  fromNow(noSuffix?: boolean): string {
    return dayjs(this.getTimestamp()).fromNow(noSuffix !== false)
  }
}

function lay<T extends Model>(record: T, layer?: object): T {
  for (const [field, value] of Object.entries(layer ?? {})) {
    if (field !== '__proto__' && typeof record[field] !== 'function') (record as Model)[field] = value
  }
  return record
}

/** Ids compare equal when a number equals its text. */
export const isSameId = (a: unknown, b: unknown): boolean => String(a) === String(b)
