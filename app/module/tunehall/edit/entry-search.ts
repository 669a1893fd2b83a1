import { BaseController } from '@/global/base/base-controller'
import { readList } from '@/global/base/item/values'
import { plainText } from '@/global/text/markup'

/** A genre or an artist. Whatever else the site has sent with it goes back there. */
export type TuneEntry = Record<string, any>

export interface EntryKind {
  /** The name of its id field. */
  id: string
  api: string
  /** Asked for along with the text. */
  query?: object
}

/** The text that is being typed in the pickers of a form. Typing in one empties the other. */
export class Typing {
  private id = ''
  private text = ''
  /** Adds the entry that was typed. Saving the form does this first. */
  finish?: () => Promise<void>

  read(id: string): string {
    return id === this.id ? this.text : ''
  }
  write(id: string, text: string, finish: () => Promise<void>): void {
    Object.assign(this, { id, text, finish })
  }
}

/** Finds entries by what is typed. */
export class EntrySearch extends BaseController {
  found: TuneEntry[] = []
  private text = ''
  private end?: Promise<void>

  constructor(private readonly kind: EntryKind) {
    super()
  }

  /** Ends once the entries are there. */
  search(typed: string): Promise<void> {
    // Keyboards put a blank behind a word that they offer.
    const text = typed.trim()
    if (text !== this.text || !this.end) this.end = this.load((this.text = text))
    return this.end
  }

  /**
   * Answers the entry with this name, whatever its capitals. If there is none, it makes a new one with the name as its
   * id.
   */
  async take(typed: string): Promise<TuneEntry> {
    await this.search(typed)
    const name = typed.trim()
    const isSame = ({ sTitle }: TuneEntry) => plainText(sTitle).toLowerCase() === name.toLowerCase()
    return this.found.find(isSame) ?? { [this.kind.id]: name, sTitle: name }
  }

  private async load(sSearch: string): Promise<void> {
    if (!sSearch) return void (this.found = [])
    const { api, query } = this.kind
    const data = { sSearch, iPage: 1, iLimit: 5, sAction: 'all', ...query }
    const reply = await this.send(api, data, { method: 'get', lost: () => {} })
    if (sSearch === this.text) this.found = readList(reply)
  }
}
