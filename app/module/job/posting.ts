import { Model } from '@/global/base/item/model'
import { readList, readText, type Text } from '@/global/request/values'
import { readState } from '@/global/ui/text/states'

/** What jobs and the companies that post them have in common. */
export class Posting extends Model {
  declare aIndustry?: { title?: Text }[] | false | null
  declare sLocation?: Text
  declare sStatus?: Text
  declare aInfo?: { header?: Text; content?: Text }[] | false | null

  /** Markup of a single line. */
  getIndustriesText(): string {
    return readList(this.aIndustry)
      .map(({ title }) => readText(title))
      .filter(title => title)
      .join(' / ')
  }
  getLocation(): string {
    return readText(this.sLocation)
  }
  /** Empty while everybody may see it. */
  getState(): string {
    const { text, means } = readState(this.sStatus)
    return means === 'good' ? '' : text
  }
  getAdditionalInfo(): { header?: Text; content?: Text }[] {
    return readList(this.aInfo)
  }
}
