import { onScopeDispose, reactive } from 'vue'
import { type Id, isSameId, readList, whole } from '@/global/request/values'
import { allPicked, isPicking } from '@/global/file/picks'
import { isAway } from '@/global/device/pace'
import { outlast, storeEntered } from '@/global/visit/restore-entered'
import { compare, WORDLESS } from './likeness'
import { countLost, type Outgoing } from './outgoing'
import { until } from './until'

/** Whoever looks for the first one finds the others of its conversation, too. */
const isFirst = (sent: Outgoing, i: number, all: Outgoing[]) =>
  all.findIndex(({ partner }) => isSameId(partner, sent.partner)) === i

/** What an outbox needs of its chat. */
interface Line {
  /**
   * Ends with the server's answer, or when none is to be expected, and notes when it leaves the device. Answers whether
   * it may have arrived.
   */
  transmit: (sent: Outgoing) => Promise<boolean>
  /** Reads what was said since, and tells `confirm`. Answers whether that has worked. */
  look: (sent: Outgoing) => Promise<boolean>
  failed: (all: Outgoing[]) => void
  /** Turns the pictures that the server has made of signs back into these. */
  toTyped: (markup: string) => string
}

const LONGEST_PICK = 30_000

/** A message in which no word tells what it was is taken for nothing that has left longer ago. */
const LONGEST_DOUBT = 600_000

/** What was leaving when the app or the session ended may still arrive for so long. */
const LONGEST_FLIGHT = 30_000

/** An answer that takes longer may be lost, or the line is slow: the conversation tells. */
const LOOK_PERIOD = 10_000

/**
 * What the member has written stays here until the chat's server has it, even if the phone ends the app. It arrives in
 * the order in which it was written. What gets no answer may have arrived all the same: it's looked for in the
 * conversation before it counts as lost, and again before it's sent once more or changed.
 */
export class Outbox {
  readonly all: Outgoing[] = reactive([])

  constructor(
    place: string,
    private readonly line: Line,
  ) {
    const keep = (sent: Outgoing) => ({ ...sent, pictures: sent.pictures?.map(() => '') })
    const end = outlast({
      place,
      read: () => (this.all.length ? this.all.map(keep) : undefined),
      write: (all: Outgoing[]) => readList<Outgoing>(all).forEach(this.restore),
    })
    onScopeDispose(end)
  }

  /** Nobody knows whether it has still left, and nothing was stored of the last moment. */
  private restore = (stored: Outgoing): void => {
    const isOpen = stored.status === 'sending' && !countLost(stored)
    const time = stored.time ?? (isOpen ? Date.now() : undefined)
    const rest = isOpen ? time! + LONGEST_FLIGHT - Date.now() : 0
    const isFlying = rest > 0 && rest <= LONGEST_FLIGHT
    this.all.push({ ...stored, time, isAhead: true, status: isFlying ? 'sending' : 'error' })
    const sent = this.all.at(-1)!
    if (!isFlying) return
    const stop = this.keepLooking(sent)
    setTimeout(() => {
      stop()
      void this.settle(sent)
    }, rest)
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
    this.all.push({ ...written, key, isAhead: false, status: 'sending' })
    void this.send(this.all.at(-1)!)
    // At once: the app may end before it has left.
    storeEntered()
  }

  /** Stands behind what was written since. */
  retry(sent: Outgoing): void {
    // The second of two quick taps is about what is on its way again.
    if (sent.status === 'sending' || !this.has(sent)) return
    this.drop(sent)
    this.add({ ...sent, isTold: false })
  }

  /** Takes it out, to be written anew. Answers false if the server has it after all, and nothing if nobody can say. */
  async recall(sent: Outgoing): Promise<boolean | undefined> {
    if (sent.status === 'sending' || !this.has(sent)) return false
    sent.status = 'sending'
    const isKnown = !sent.time || (await this.line.look(sent))
    if (!this.has(sent)) return false
    sent.status = 'error'
    if (!isKnown) return
    this.drop(sent)
    return true
  }

  drop(sent: Outgoing): void {
    if (this.has(sent)) this.all.splice(this.all.indexOf(sent), 1)
  }

  /** For when the app or the network is back: what seemed lost may have arrived. */
  async resume(): Promise<void> {
    const left = this.all.filter(({ time }) => time)
    for (const sent of left.filter(isFirst)) await this.line.look(sent)
    this.line.failed(this.all.filter(({ status }) => status === 'error'))
  }

  /** The server has made this message of it. */
  arrive(sent: Outgoing, message: Record<string, any>): void {
    // The conversation may have told before the answer: then this can only be another one that says the same.
    if (!this.has(sent)) return void this.confirm(sent.partner, [message])
    const id = whole(message.iMessageId)
    this.drop(sent)
    for (const other of this.to(sent.partner)) if (id) other.others = [...(other.others ?? []), id]
  }

  /**
   * Takes out what the server has: these messages of the member's to a partner. Answers those of them that were
   * expected. News needn't have ids.
   */
  confirm(partner: Id, messages: Record<string, any>[], areNews = false): Record<string, any>[] {
    const mayBe = ({ time, others = [], after = areNews ? 0 : Infinity }: Outgoing, id: number) =>
      !!time && !others.includes(id) && (id ? id > after : areNews)
    const isRecent = ({ time = 0 }: Outgoing) => Math.abs(Date.now() - time) < LONGEST_DOUBT
    const isLike = (sent: Outgoing, distance: number) => distance < (isRecent(sent) ? Infinity : WORDLESS)
    const { toTyped } = this.line
    // The best ones first. Of several that say the same, the one that was sent first has arrived first.
    const pairs = this.to(partner)
      .sort((a, b) => Number(a.status === 'error') - Number(b.status === 'error'))
      .flatMap(sent => messages.map(message => ({ sent, message, distance: compare(sent, message, toTyped) })))
      .filter(({ sent, message, distance }) => isLike(sent, distance) && mayBe(sent, whole(message.iMessageId)))
      .sort((a, b) => a.distance - b.distance)
    const found = new Set<object>()
    for (const { sent, message } of pairs) {
      if (found.has(message) || !this.has(sent)) continue
      found.add(message)
      this.arrive(sent, message)
    }
    return messages.filter(message => found.has(message))
  }

  private async send(sent: Outgoing): Promise<void> {
    if (await this.deliver(sent)) await this.settle(sent)
    else this.fail(sent)
  }

  /** No answer is to be expected any more. */
  private async settle(sent: Outgoing): Promise<void> {
    if (this.has(sent)) await this.line.look(sent)
    this.fail(sent)
  }

  private fail(sent: Outgoing): void {
    if (!this.has(sent)) return
    sent.status = 'error'
    this.line.failed([sent])
  }

  /** Answers whether it may have arrived, although nothing says so. */
  private async deliver(sent: Outgoing): Promise<boolean> {
    if (isPicking()) await this.letPhotosAhead(sent)
    const written = this.to(sent.partner)
    const before = written.slice(0, written.indexOf(sent))
    await until(() => before.every(other => other.status === 'error' || other.isAhead || !this.has(other)))
    // What may have arrived isn't sent again blindly. And it can only be found where one knows what was said before.
    const mustLook = sent.time || sent.after === undefined
    if ((mustLook && !(await this.line.look(sent))) || !this.has(sent)) return false
    const stop = this.keepLooking(sent)
    const mayHaveArrived = await this.line.transmit(sent)
    stop()
    return mayHaveArrived
  }

  /** Those that were picked before it may still take a moment to be here. */
  private async letPhotosAhead(sent: Outgoing): Promise<void> {
    await Promise.race([allPicked(), new Promise(done => setTimeout(done, LONGEST_PICK))])
    if (this.has(sent)) this.all.push(...this.all.splice(this.all.indexOf(sent), 1))
  }

  /** While an answer is due. */
  private keepLooking(sent: Outgoing): () => void {
    const look = () => {
      const due = this.all.filter(({ time, status }) => time && status === 'sending')
      if (due.filter(isFirst).includes(sent) && !isAway()) void this.line.look(sent)
    }
    const timer = setInterval(look, LOOK_PERIOD)
    return () => clearInterval(timer)
  }
}
