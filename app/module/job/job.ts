import { type Count, type Flag, type Id, isSet, readText, type Text } from '@/global/request/values'
import { t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { unixFormat } from '@/global/text/dates'
import { dropBlankMarkup } from '@/global/text/edited'
import { Posting } from './posting'

export class Job extends Posting {
  override idAttribute = 'iJobId'
  override sModelType = 'vtjobposting_job'

  declare iJobId?: Id
  declare oCompany?: { iCompanyId?: Id; sTitle?: Text; sModelType?: string; imgIcon?: string } | null
  declare sLevel?: Text
  /** The salary as a text, such as "1000 - 2000 EUR" or "Negotiable". */
  declare sSalary?: Text
  declare sSkillExperience?: Text
  declare sExpiredTimeStamp?: Count
  declare bIsExpired?: Flag
  /** When the signed-in member applied. */
  declare sAppliedTimeStamp?: Count
  declare bCanSave?: Flag
  declare bCanViewApplication?: Flag
  declare bCanEnd?: Flag

  getCompanyId(): Id {
    return this.oCompany?.iCompanyId || 0
  }
  getCompanyTitle(): string {
    return readText(this.oCompany?.sTitle)
  }
  getCompanyUrl(): string {
    return toAddress(this.oCompany?.sModelType || 'vtjobposting_company', this.getCompanyId())
  }
  getCompanyImageSrc(): string {
    return readText(this.oCompany?.imgIcon)
  }
  getLevel(): string {
    return readText(this.sLevel)
  }
  getSalary(): string {
    return readText(this.sSalary)
  }
  getDesiredSkills(): string {
    return dropBlankMarkup(this.sSkillExperience)
  }

  getTimeLocalFormatted(): string {
    return unixFormat(this.iTimeStamp)
  }
  getAppliedTimeLocalFormatted(): string {
    return unixFormat(this.sAppliedTimeStamp)
  }
  /** A text such as "Expires on: Mar 4, 2026". Empty if the job never expires. */
  getExpiryText(): string {
    const day = this.getExpiredTimeLocalFormatted()
    return day && t(this.isExpired() ? 'Expired on: %s' : 'Expires on: %s', day)
  }
  getExpiredTimeLocalFormatted(): string {
    return unixFormat(this.sExpiredTimeStamp)
  }
  isExpired(): boolean {
    return isSet(this.bIsExpired)
  }

  override canSave(): boolean {
    return isSet(this.bCanSave)
  }
}
