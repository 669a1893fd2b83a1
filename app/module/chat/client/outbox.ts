import { reactive } from 'vue'
import { type Id, isSameId, readList, readText, whole } from '@/global/request/values'
import { storage } from '@/global/device/storage'
import { parse } from '@/global/request/reply'
import { escapeHTML, plainLines } from '@/global/text/markup'
import { until } from './until'

/** Something that the member has written to a partner: a text, a sticker or photos. */
export interface Outgoing {
  key: number
  partner: Id
  /** The partner's. */
  name?: string
  text?: string
  /** With the address of its picture, and the name of that file. */
  sticker?: { id: Id; image: string; name: string }
  /** Photos as they lie on the device. */
  pictures?: string[]
  /** What the server calls those that it has. */
  files?: { id: Id; name?: string; type?: string }[]
  /** The newest message of the conversation when this was written: what is older can't be it. */
  after?: number
  /** It has left the device, and may have arrived. */
  isTried?: boolean
  /** The member knows that it wasn't delivered. */
  isTold?: boolean
  status: 'sending' | 'error'
}

/** What an outbox needs of its chat. */
interface Line {
  /** Ends with the server's answer, or when none is to be expected. Answers false if it can't have arrived. */
  transmit: (sent: Outgoing) => Promise<boolean>
  /** Reads what was said since, and tells `confirm`. Answers whether that has worked. */
  look: (sent: Outgoing) => Promise<boolean>
  failed: (all: Outgoing[]) => void
}

/** A text waits for the one before it, which it would overtake. But one that hangs doesn't hold up the others. */
const LONGEST_TURN = 5000

/**
 * What the member has written stays here until the chat's server has it, even if the phone ends the app. What gets no
 * answer may have arrived all the same: it's looked for in the conversation before it counts as lost, and again before
 * it's sent once more.
 */
export class Outbox {
  readonly all: Outgoing[]

  constructor(
    private readonly storageKey: string,
    private readonly line: Line,
  ) {
    const stored = readList<Outgoing>(storage.getRecord(storageKey))
    this.all = reactive(stored.map(sent => ({ ...sent, status: 'error' })))
  }

  to(partner: Id): Outgoing[] {
    return this.all.filter(sent => isSameId(sent.partner, partner))
  }
  has(sent: Outgoing): boolean {
    return this.all.includes(sent)
  }
  hasFailed(partner: Id): boolean {
    return this.to(partner).some(({ status }) => status === 'error')
  }

  add(written: Omit<Outgoing, 'key' | 'status'>): void {
    const key = Math.max(0, ...this.all.map(({ key }) => key)) + 1
    this.all.push({ ...written, key, status: 'sending' })
    void this.send(this.all.at(-1)!)
  }

  /** Stands behind what was written since. */
  retry(sent: Outgoing): void {
    // The second of two quick taps is about what is on its way again.
    if (sent.status === 'sending' || !this.has(sent)) return
    this.drop(sent)
    this.add({ ...sent, isTold: false })
  }

  drop(sent: Outgoing): void {
    if (this.has(sent)) this.all.splice(this.all.indexOf(sent), 1)
    this.save()
  }

  /** For when the app or the network is back: what seemed lost may have arrived. */
  async resume(): Promise<void> {
    const getFailed = () => this.all.filter(({ status }) => status === 'error')
    for (const sent of getFailed()) if (sent.isTried) await this.line.look(sent)
    this.line.failed(getFailed())
    this.save()
  }

  /** The server has made this message of it. */
  arrive(sent: Outgoing, message: Record<string, any>): void {
    const id = whole(message.iMessageId)
    // One message can't be two that say the same.
    for (const other of this.to(sent.partner))
      if (id && isLike(other, message)) other.after = Math.max(other.after ?? 0, id)
    this.drop(sent)
  }

  /**
   * Takes out what the server has: these messages of the member's to a partner. Answers those of them that were
   * expected. News needn't have ids.
   */
  confirm(partner: Id, messages: Record<string, any>[], areNews = false): Record<string, any>[] {
    return messages.filter(message => {
      const id = whole(message.iMessageId)
      const mayBe = ({ isTried, after = Infinity }: Outgoing) => isTried && (id ? id > after : areNews)
      const alike = this.to(partner).filter(sent => mayBe(sent) && isLike(sent, message))
      const [found] = alike.sort((a, b) => compare(a, message) - compare(b, message))
      if (found) this.arrive(found, message)
      return !!found
    })
  }

  private async send(sent: Outgoing): Promise<void> {
    this.save()
    await this.deliver(sent)
    if (!this.has(sent)) return
    sent.status = 'error'
    this.line.failed([sent])
    this.save()
  }

  private async deliver(sent: Outgoing): Promise<void> {
    const last = this.to(sent.partner)
      .slice(0, -1)
      .findLast(({ status }) => status === 'sending')
    await until(() => !last || !this.has(last) || last.status !== 'sending', LONGEST_TURN)
    const mustLook = sent.isTried || sent.after === undefined
    const hasLooked = !mustLook || (await this.line.look(sent))
    // What may have arrived isn't sent again blindly.
    if (!this.has(sent) || (sent.isTried && !hasLooked)) return
    sent.isTried = true
    this.save()
    if ((await this.line.transmit(sent)) && this.has(sent)) await this.line.look(sent)
  }

  /** Photos that the server doesn't have yet can't be kept. */
  private save(): void {
    const kept = this.all
      .filter(({ pictures, files }) => pictures?.length === files?.length || !pictures)
      .map(({ pictures: _, ...sent }) => sent)
    if (kept.length) storage.setRecord(this.storageKey, kept)
    else storage.remove(this.storageKey)
  }
}

/**
 * Servers don't leave texts as they are: they turn ":)" into a picture, or leave out what they can't store. So a text is
 * compared as it is, then with one sign for whatever stands between its words, and then by its words alone.
 */
const readers = [
  plainLines,
  (markup: unknown) => plainLines(markup).replace(/[^\p{L}\p{N}]+/gu, ' '),
  (markup: unknown) => plainLines(markup).replace(/[^\p{L}\p{N}]+/gu, ''),
]

/** How far a message is from what was sent: 0 if they are the same, and Infinity if it can't be this one. */
function compare({ text, sticker, files }: Outgoing, message: Record<string, any>): number {
  const kind = message.sType || message.type
  const said = readText(message.sMessage ?? message.sText)
  if (files) {
    const ids = readList(parse(readText(message.data))).map(({ id }) => id)
    return kind === 'file' && String(ids) === String(files.map(({ id }) => id)) ? 0 : Infinity
  }
  if (sticker && kind === 'sticker') return Number(!said.includes(sticker.name))
  if (sticker || ['sticker', 'file'].includes(kind)) return Infinity
  const found = readers.findIndex(read => read(said.replace(/<img\b[^>]*>/gi, '\u{1f642}')) === read(escapeHTML(text)))
  return found < 0 ? Infinity : found
}

const isLike = (sent: Outgoing, message: Record<string, any>) => compare(sent, message) < Infinity
