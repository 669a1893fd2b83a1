import { BaseController } from '@/global/base/base-controller'
import { readList } from '@/global/request/values'
import { readRenewable } from '@/global/request/changes'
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

/** The text that is being typed in one of the pickers of a form. */
export class Typing {
  private id = ''
  private text = ''
  private take?: () => Promise<void>
  private taking: Promise<unknown> = Promise.resolve()

  /** False once the member has gone on to another picker. */
  isIn(id: string): boolean {
    return id === this.id
  }
  read(id: string): string {
    return this.isIn(id) ? this.text : ''
  }
  /** `take` adds the entry that was typed. That also happens when the member goes on to another picker. */
  write(id: string, text: string, take: () => Promise<void>): void {
    if (!this.isIn(id)) void this.finish()
    Object.assign(this, { id, text, take })
  }
  /** Adds what was typed. Saving the form does this first. */
  finish(): Promise<unknown> {
    return (this.taking = Promise.all([this.taking, this.take?.()]))
  }
}

/** Finds entries by what is typed. */
export class EntrySearch extends BaseController {
  found: TuneEntry[] = []
  private text = ''
  private last?: Promise<TuneEntry[]>

  constructor(private readonly kind: EntryKind) {
    super()
  }

  search(typed: string): Promise<TuneEntry[]> {
    // Keyboards put a blank behind a word that they offer.
    const text = typed.trim()
    if (text !== this.text || !this.last) this.last = this.load((this.text = text))
    return this.last
  }

  /**
   * Answers the entry with this name, whatever its capitals. If there is none, it makes a new one with the name as its
   * id.
   */
  async take(typed: string): Promise<TuneEntry> {
    const found = await this.search(typed)
    const name = typed.trim()
    const isSame = ({ sTitle }: TuneEntry) => plainText(sTitle).toLowerCase() === name.toLowerCase()
    return found.find(isSame) ?? { [this.kind.id]: name, sTitle: name }
  }

  private async load(sSearch: string): Promise<TuneEntry[]> {
    const { api, query } = this.kind
    const data = { sSearch, iPage: 1, iLimit: 5, sAction: 'all', ...query }
    // It's read again with each letter.
    const read = () => this.send(api, data, { method: 'get', quiet: true })
    const found = readList(sSearch && (await readRenewable(read)))
    if (sSearch === this.text) this.found = found
    return found
  }
}
