import { Model } from '@/global/base/item/model'
import {
  type Count,
  firstText,
  type Flag,
  type Id,
  isSet,
  readInteger,
  readText,
  type Text,
} from '@/global/request/values'
import { formatEventTime } from './event-time'

/** A member's answer to whether they attend an event. */
export enum Rsvp {
  no = 0,
  maybe = 1,
  yes = 2,
}

export class EventItem extends Model {
  override idAttribute = 'iEventId'
  override sModelType = 'event'

  declare iEventId?: Id
  declare sFullPhotoUrl?: string
  declare iStartTime?: Count
  declare iEndTime?: Count
  /** The offset of the event's timezone from UTC, in hours or minutes. `formatEventTime` explains that. */
  declare sUserTimezone?: Count
  declare sLocation?: Text
  declare sHost?: Text
  declare sCategory?: Text
  declare iCategoryId?: Count
  declare sViewPrivacy?: Text
  declare sCommentPrivacy?: Text
  declare bIsMember?: Flag
  declare iRsvp?: Count
  declare bIsInvited?: Flag
  /** Members can't simply join, but have to request an invitation. */
  declare bIsResourceApproval?: Count
  declare bOnRequest?: Flag
  declare aGuestStatistic?: { iNumGoing?: Count; iNumMaybe?: Count; iNumNotAttending?: Count } | false | null
  declare bCanInvite?: Flag
  declare bCanUploadPhotos?: Flag

  /** Returns "event" also for events of the module "vtevent". */
  override getType(): string {
    return 'event'
  }
  override getImageSrc(): string {
    return firstText(this.sFullPhotoUrl, this.sPhotoUrl)
  }
  getStartTimeFormatted(format?: string): string {
    return formatEventTime(this.iStartTime, this.sUserTimezone, format)
  }
  getEndTimeFormatted(format?: string): string {
    return formatEventTime(this.iEndTime, this.sUserTimezone, format)
  }
  getLocation(): string {
    return readText(this.sLocation)
  }
  getHost(): string {
    return readText(this.sHost)
  }
  getCategory(): string {
    return readText(this.sCategory)
  }

  override canEdit(): boolean {
    return this.isOwner()
  }
  override canDelete(): boolean {
    return this.isOwner()
  }
  canInvite(): boolean {
    return isSet(this.bCanInvite)
  }
  canUploadPhotos(): boolean {
    return isSet(this.bCanUploadPhotos)
  }

  isMember(): boolean {
    return isSet(this.bIsMember)
  }
  isInvited(): boolean {
    return isSet(this.bIsInvited)
  }
  isOnRequest(): boolean {
    return isSet(this.bOnRequest)
  }
  isResourceApproval(): boolean {
    return readInteger(this.bIsResourceApproval) !== 0
  }

  canAnswer(): boolean {
    return this.isMember() && this.canView()
  }
  /** Returns NaN if there is no answer yet, because 0 is "no". */
  getRSVP(): number {
    return parseInt(String(this.iRsvp), 10)
  }
  setRSVP(answer: Count): void {
    this.iRsvp = answer
  }
  countGuests(answer: Rsvp): number {
    const { iNumGoing, iNumMaybe, iNumNotAttending } = this.aGuestStatistic || {}
    const counts = { [Rsvp.yes]: iNumGoing, [Rsvp.maybe]: iNumMaybe, [Rsvp.no]: iNumNotAttending }
    return readInteger(counts[answer])
  }
}
