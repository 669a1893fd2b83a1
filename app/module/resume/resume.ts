import { Model } from '@/global/base/item/model'
import {
  type Count,
  type Flag,
  firstText,
  type Id,
  isSet,
  readInteger,
  readText,
  type Text,
} from '@/global/request/values'
import { t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'

/** What a skill, a job and so on come as. */
export type ResumeFields = Record<string, any>

/** One of a person's skills, with those who vouch for it. */
export interface Skill extends ResumeFields {
  iSkillId: Id
  sTitle?: Text
  iTotalEndorses?: Count
  aEndorsesUsers?: object[] | false | null
  /** The member is one of them. */
  bIsEndorsed?: Flag
}

/**
 * A resume, or what the site lists among resumes: a member who has looked at the signed-in member's, or a line about
 * visitors who can't be named.
 */
export class Resume extends Model {
  override idAttribute = 'iResumeId'
  override sModelType = 'vtresume_resume'

  declare iResumeId?: Id
  declare sName?: Text
  declare sCompany?: Text
  declare sLocation?: Text
  declare sIndustry?: Text
  declare sCurrentExperiences?: Text
  declare sPreviousExperiences?: Text
  declare sEducation?: Text
  declare sFullPhotoUrl?: string
  declare sProfilePhotoUrl?: string
  declare text1?: Text
  declare text2?: Text
  declare bCanSave?: Flag
  declare bIsSaved?: Flag
  declare bCanFavourite?: Flag
  declare bIsFavourited?: Flag
  /** This stands for the member's own resume, and they have none. */
  declare bNoSelfResume?: Flag
  /** Which sections the member may see, by the site's names for them. */
  declare aPermissions?: Record<string, Flag> | false | null

  private isMember(): boolean {
    return this.getType() === 'user'
  }
  isJustText(): boolean {
    return this.getType() === 'vtresume_more_viewer'
  }

  override getId(): Id {
    return this.iResumeId || 0
  }
  /** Most members in a list come without a resume, and several visitors who can't be named may begin with the same words. */
  override cacheKey(): string {
    const id = this.isMember() ? this.iUserId : this.iResumeId
    return this.getType() + (readInteger(id) || this.getTitle() + this.getMoreInfo())
  }
  getUserId(): Id {
    if (this.isJustText()) return undefined
    return this.isMember() ? this.iUserId : this.user?.id
  }
  override getUrl(): string {
    const id = this.isMember() ? this.iUserId : this.getId()
    return isSet(id) && !this.isJustText() ? toAddress(this.isMember() ? 'user' : 'vtresume_resume', id) : ''
  }

  override getTitle(): string {
    if (this.isJustText()) return readText(this.text1)
    return readText(this.isMember() ? this.sTitle : this.sName)
  }
  override getImageSrc(): string {
    if (this.isJustText()) return readText(this.sFullPhotoUrl)
    return readText((this.isMember() && this.sProfilePhotoUrl) || this.sPhotoUrl)
  }
  /** The large one, for its own page. */
  getPicture(): string {
    return firstText(this.sFullPhotoUrl, this.sPhotoUrl)
  }
  getMoreInfo(): string {
    return readText(this.text2)
  }

  /** "Cook at The Slow Spoon" */
  getPosition(): string {
    if (this.isMember() || this.isJustText()) return ''
    const [job, company] = [readText(this.sTitle), readText(this.sCompany)]
    return job && company ? t('%s at %s', job, company) : job
  }
}
