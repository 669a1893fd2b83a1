import { Loader } from '@/global/base/load/loader'
import { readText } from '@/global/base/item/values'

/** A text that the site answers as the whole reply. */
export class SiteText extends Loader<unknown> {
  text = ''

  constructor(api: string, refused?: () => void) {
    super(api, {}, { method: 'post', needs: true, take: reply => (this.text = readText(reply)), refused })
  }
}
