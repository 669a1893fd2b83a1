import { Model } from '@/global/base/item/model'
import { readList, readText, type Text } from '@/global/request/values'
import { describeState } from '@/global/ui/text/states'

/** What jobs and companies have in common. */
export class Posting extends Model {
  declare aIndustry?: { title?: Text }[] | false | null
  declare sLocation?: Text
  declare sStatus?: Text
  declare aInfo?: { header?: Text; content?: Text }[] | false | null

  /** The names of all industries in one line, as markup. */
  getIndustriesText(): string {
    return readList(this.aIndustry)
      .map(({ title }) => readText(title))
      .filter(title => title)
      .join(' / ')
  }
  getLocation(): string {
    return readText(this.sLocation)
  }
  /** A text such as "Pending". Empty for jobs and companies that are published. */
  getStatusLabel(): string {
    const { text, means } = describeState(this.sStatus)
    return means === 'good' ? '' : text
  }
  getAdditionalInfo(): { header?: Text; content?: Text }[] {
    return readList(this.aInfo)
  }
}
