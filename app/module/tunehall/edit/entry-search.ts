import { BaseController } from '@/global/base/base-controller'
import { readList } from '@/global/request/values'
import { withoutReloadCheck } from '@/global/request/changes'
import { plainText } from '@/global/text/markup'

/** A genre or an artist. It keeps all fields that the site has sent, because saving the form sends them back. */
export type TuneEntry = Record<string, any>

export interface EntryKind {
  /** The name of the field with an entry's id, such as `iGenreId`. */
  id: string
  api: string
  /** More fields for the search request. */
  query?: object
}

/**
 * The text that the member is typing in a form with several `EntryPicker`s, for example for genres and artists. It becomes
 * an entry of its picker when the member goes on to another picker, or saves the form.
 */
export class Typing {
  /** The `id` of the picker's `EntryKind`. */
  private id = ''
  private text = ''
  private addTyped?: () => Promise<void>
  private adding: Promise<unknown> = Promise.resolve()

  /** Whether the text belongs to the picker with this id. False once the member has gone on to another picker. */
  isIn(id: string): boolean {
    return id === this.id
  }
  getText(id: string): string {
    return this.isIn(id) ? this.text : ''
  }
  /** Called by the picker with this id whenever its text changes. `addTyped` adds the text to the picker's entries. */
  setText(id: string, text: string, addTyped: () => Promise<void>): void {
    if (!this.isIn(id)) void this.finish()
    Object.assign(this, { id, text, addTyped })
  }
  /** Adds the typed text to the entries. Runs before the form is saved. */
  finish(): Promise<unknown> {
    return (this.adding = Promise.all([this.adding, this.addTyped?.()]))
  }
}

/** Searches the site's genres or artists while the member types. */
export class EntrySearch extends BaseController {
  found: TuneEntry[] = []
  private text = ''
  private last?: Promise<TuneEntry[]>

  constructor(private readonly kind: EntryKind) {
    super()
  }

  search(typed: string): Promise<TuneEntry[]> {
    // A phone's keyboard adds a space after a word that it has suggested.
    const text = typed.trim()
    if (text !== this.text || !this.last) this.last = this.load((this.text = text))
    return this.last
  }

  /** Returns the entry with this name, ignoring upper and lower case, or else a new one with the name as its id. */
  async findOrCreate(typed: string): Promise<TuneEntry> {
    const found = await this.search(typed)
    const name = typed.trim()
    const isSame = ({ sTitle }: TuneEntry) => plainText(sTitle).toLowerCase() === name.toLowerCase()
    return found.find(isSame) ?? { [this.kind.id]: name, sTitle: name }
  }

  private async load(sSearch: string): Promise<TuneEntry[]> {
    const { api, query } = this.kind
    const data = { sSearch, iPage: 1, iLimit: 5, sAction: 'all', ...query }
    // Needs no reload after changes, because each typed letter starts a new search.
    const read = () => this.send(api, data, { method: 'get', quiet: true })
    const found = readList(sSearch && (await withoutReloadCheck(read)))
    if (sSearch === this.text) this.found = found
    return found
  }
}
