import { type Count, type Flag, firstText, type Id, isSet, readInteger, type Text } from '@/global/request/values'
import { plural } from '@/global/language/language'
import { dropBlankMarkup } from '@/global/text/edited'
import { Posting } from '../posting'

export class Company extends Posting {
  override idAttribute = 'iCompanyId'
  override sModelType = 'vtjobposting_company'

  declare iCompanyId?: Id
  declare iTotalPublishedJobs?: Count
  declare iTotalEndedJobs?: Count
  declare iTotalExpiredJobs?: Count
  declare iTotalDeniedJobs?: Count
  declare coverImg?: string
  declare sFullPhotoUrl?: string
  declare sWebsite?: Text
  declare sSize?: Text
  /** Further details that the site asks companies for, as markup. */
  declare fieldStructure?: Text
  declare aContact?: { name?: Text; email?: Text; phone?: Text; fax?: Text } | null
  declare bIsFollowing?: Flag
  declare bCanClose?: Flag
  declare bCanViewApplications?: Flag
  declare bCanManagePostedJobs?: Flag

  override getImageSrc(): string {
    return firstText(this.sFullPhotoUrl, this.sPhotoUrl)
  }
  /** The number of jobs that are open for applications, as a text such as "3 jobs". */
  getTotalJobs(): string {
    return plural(readInteger(this.iTotalPublishedJobs), '%s job', '%s jobs')
  }
  getSpecification(): string {
    return dropBlankMarkup(this.fieldStructure)
  }
  isFollowing(): boolean {
    return isSet(this.bIsFollowing)
  }
}
