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

/** The fields of a resume, or of an entry in it such as a skill or a job, as the site sends them. */
export type ResumeFields = Record<string, any>

export interface Skill extends ResumeFields {
  iSkillId: Id
  sTitle?: Text
  iTotalEndorses?: Count
  aEndorsesUsers?: object[] | false | null
  /** The signed-in member has endorsed it. */
  bIsEndorsed?: Flag
}

/**
 * A resume, or a row of the list "Who viewed me". That list contains members who have viewed the signed-in member's
 * resume, and texts about viewers whom the site doesn't name, such as "And 12 more people".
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
  /** The title of an anonymous viewer. */
  declare text1?: Text
  /** More about the row, shown below its title. */
  declare text2?: Text
  declare bCanSave?: Flag
  declare bIsSaved?: Flag
  declare bCanFavourite?: Flag
  declare bIsFavourited?: Flag
  /** The site was asked for the signed-in member's own resume, and there is none. */
  declare bNoSelfResume?: Flag
  /** Which sections the signed-in member may see, by the site's names for them. */
  declare aPermissions?: Record<string, Flag> | false | null

  /** Whether the site describes a member and not a resume, for example in "Who viewed me". */
  private isMember(): boolean {
    return this.getType() === 'user'
  }
  isAnonymousViewer(): boolean {
    return this.getType() === 'vtresume_more_viewer'
  }

  override getId(): Id {
    return this.iResumeId || 0
  }
  /**
   * In "Who viewed me", members are told apart by their own id, because most come without a resume's id. Anonymous
   * viewers have no id at all, so the text about them is the key.
   */
  override cacheKey(): string {
    const id = readInteger(this.isMember() ? this.iUserId : this.iResumeId)
    const text = this.getTitle() + this.getMoreInfo()
    return this.getType() + (id || text)
  }
  /** The id of the member who owns the resume, or who has viewed it. Undefined for anonymous viewers. */
  getUserId(): Id {
    if (this.isAnonymousViewer()) return undefined
    return this.isMember() ? this.iUserId : this.user?.id
  }
  /** The resume's page, or a profile if the site describes a member instead. Empty for anonymous viewers. */
  override getUrl(): string {
    if (this.isAnonymousViewer()) return ''
    const type = this.isMember() ? 'user' : 'vtresume_resume'
    const id = this.isMember() ? this.iUserId : this.getId()
    return isSet(id) ? toAddress(type, id) : ''
  }

  /** The name of the resume's owner, or of the member described instead. For an anonymous viewer, a text about them. */
  override getTitle(): string {
    if (this.isAnonymousViewer()) return readText(this.text1)
    return readText(this.isMember() ? this.sTitle : this.sName)
  }
  override getImageSrc(): string {
    if (this.isAnonymousViewer()) return readText(this.sFullPhotoUrl)
    return this.isMember() ? firstText(this.sProfilePhotoUrl, this.sPhotoUrl) : readText(this.sPhotoUrl)
  }
  /** The large picture, for the resume's own page and for posts. */
  getLargeImageSrc(): string {
    return firstText(this.sFullPhotoUrl, this.sPhotoUrl)
  }
  getMoreInfo(): string {
    return readText(this.text2)
  }

  /** Returns a text such as "Cook at The Slow Spoon". Empty for members and anonymous viewers. */
  getJobText(): string {
    if (this.isMember() || this.isAnonymousViewer()) return ''
    const job = readText(this.sTitle)
    const company = readText(this.sCompany)
    return job && company ? t('%s at %s', job, company) : job
  }
}
