import { BaseController } from '@/global/base/base-controller'
import { readList } from '@/global/request/values'
import { withoutSetupWarning } from '@/global/request/reload-check'
import { plainText } from '@/global/text/markup'

/** A genre or an artist. It keeps all fields that the site has sent, because saving the form sends them back. */
export type TuneEntry = Record<string, any>

export interface EntryKind {
  /** The name of the field with an entry's id, such as `iGenreId`. */
  idField: string
  api: string
  /** More fields for the search request. */
  query?: object
}

/** Searches the site's genres or artists while the member types. */
export class EntrySearch extends BaseController {
  /** The suggestions for `searchedText`. */
  found: TuneEntry[] = []
  private searchedText = ''
  /** The search for `searchedText`. Without a text, nothing is found. */
  private lastSearch: Promise<TuneEntry[]> = Promise.resolve([])

  constructor(private readonly kind: EntryKind) {
    super()
  }

  /** Returns the entries that match a text. While the text stays the same, this doesn't send another request. */
  search(typed: string): Promise<TuneEntry[]> {
    // Trimmed, because a phone's keyboard adds a space after a word that it has suggested.
    const text = typed.trim()
    if (text !== this.searchedText) {
      this.searchedText = text
      this.lastSearch = this.loadSuggestions(text)
    }
    return this.lastSearch
  }

  /** Returns the entry with this name, ignoring upper and lower case, or else a new one with the name as its id. */
  async toEntry(typed: string): Promise<TuneEntry> {
    const found = await this.search(typed)
    const name = typed.trim()
    const isSame = ({ sTitle }: TuneEntry) => plainText(sTitle).toLowerCase() === name.toLowerCase()
    return found.find(isSame) ?? { [this.kind.idField]: name, sTitle: name }
  }

  private async loadSuggestions(sSearch: string): Promise<TuneEntry[]> {
    const { api, query } = this.kind
    const data = { sSearch, iPage: 1, iLimit: 5, sAction: 'all', ...query }
    // Needn't be repeated after the member has changed something, because each typed letter starts a new search.
    const request = () => this.send(api, data, { method: 'get', quiet: true })
    const found = sSearch ? readList(await withoutSetupWarning(request)) : []
    // The member may have typed on meanwhile.
    if (sSearch === this.searchedText) this.found = found
    return found
  }
}
