import { Loader } from '@/global/base/Loader'
import { readText } from '@/global/base/values'

/** A text that the site answers as the whole reply. */
export class SiteText extends Loader<unknown> {
  text = ''

  constructor(api: string, refused?: () => void) {
    super(api, {}, { method: 'post', take: reply => (this.text = readText(reply)), refused })
  }
}
