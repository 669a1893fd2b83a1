import { BaseController } from '@/global/base/base-controller'
import { readList } from '@/global/request/values'
import { plainText } from '@/global/text/markup'
import { Source } from '../source'
import { cleanTitle } from './read-post'
import type { Mention } from './mention-text'

/** Finds members and groups to mention in a text, while the name is being typed. */
export class MentionSearch extends BaseController {
  found: Source[] = []
  private latestName?: string

  /** Without a name, the results are cleared. */
  async search(typedName?: string): Promise<void> {
    if (typedName === this.latestName) return
    this.latestName = typedName
    if (!typedName) {
      this.found = []
      return
    }
    const options = { method: 'get', quiet: true } as const
    const reply = await this.send('feed/get_user_groups', { iLimit: 10, sSearch: typedName }, options)
    const isLatest = typedName === this.latestName
    if (isLatest) this.found = readList(reply).map(row => Source.from(row))
  }
}

export const toMention = (source: Source): Mention => ({
  type: source.getType(),
  id: source.getId(),
  title: cleanTitle(plainText(source.getTitle())),
})
