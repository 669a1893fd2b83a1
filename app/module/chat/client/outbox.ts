import { markRaw, onScopeDispose, reactive } from 'vue'
import { type Id, isSameId, readInteger } from '@/global/request/values'
import { isRecent } from '@/global/device/clock'
import { waitForPicks, isPicking } from '@/global/visit/picks'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { persistInput } from '@/global/visit/restore-entered'
import { storeEntered } from '@/global/visit/stored-entered'
import type { ChatClient } from './chat-client'
import { countLost, type Outgoing } from './outgoing'

/** What the member wrote longer ago than this doesn't leave by itself when the app opens again. */
const LONGEST_WAIT = 3600_000

/** What the member has written, until the chat's server has it: `chat-client.ts` tells how. */
export class Outbox {
  readonly all: Outgoing[] = reactive([])
  /** The messages that the server has made of it. None of them counts for anything else. */
  readonly taken = markRaw(new Set<number>())
  /** What was written last to each partner is on its way: the next one waits for it. */
  private readonly turns = new Map<string, Promise<void>>()

  constructor(private readonly client: ChatClient) {
    const keep = (sent: Outgoing) => ({ ...sent, photos: sent.photos?.map(({ file }) => ({ file })) })
    const restore = (sent: Outgoing) => {
      const confirmLeave = isRecent(sent.time, LONGEST_WAIT) && !countLost(sent)
      if (sent.after === undefined && !confirmLeave) sent.status = 'error'
      this.all.push(sent)
      if (sent.status === 'sending') void this.send(this.all.at(-1)!)
    }
    const end = persistInput({
      place: `${client.kind.name} outbox`,
      read: () => (this.all.length ? { all: this.all.map(keep), taken: [...this.taken] } : undefined),
      write: ({ all, taken }: { all: Outgoing[]; taken: number[] }) => {
        for (const id of taken) this.taken.add(id)
        all.forEach(restore)
      },
    })
    onScopeDispose(end)
  }

  to(partner: Id): Outgoing[] {
    return this.all.filter(sent => isSameId(sent.partner, partner))
  }
  has(sent: Outgoing): boolean {
    return this.all.includes(sent)
  }
  getFailed(): Outgoing[] {
    return this.all.filter(({ status }) => status === 'error')
  }
  hasFailed(partner: Id): boolean {
    return this.getFailed().some(sent => isSameId(sent.partner, partner))
  }

  add(written: Omit<Outgoing, 'key' | 'time' | 'status'>): void {
    const key = Math.max(0, ...this.all.map(({ key }) => key)) + 1
    this.all.push({ ...written, key, time: Date.now(), status: 'sending' })
    void this.send(this.all.at(-1)!)
    // At once: the app may end before it has left.
    storeEntered()
  }
  drop(sent: Outgoing): void {
    if (this.has(sent)) this.all.splice(this.all.indexOf(sent), 1)
  }

  private async send(sent: Outgoing): Promise<void> {
    if (isPicking()) await this.letPhotosAhead(sent)
    const partner = String(sent.partner)
    const turn = (this.turns.get(partner) ?? Promise.resolve()).then(() => this.client.transmit(sent))
    this.turns.set(partner, turn.catch(console.error))
  }
  /** Those that were picked before it may still take a moment to be here. */
  private async letPhotosAhead(sent: Outgoing): Promise<void> {
    await waitForPicks().catch(() => {})
    this.all.push(...this.all.splice(this.all.indexOf(sent), 1))
  }

  /** Takes out what wasn't delivered, for the member to send it again. Answers whether the server surely lacks it. */
  async recall(sent: Outgoing): Promise<boolean> {
    // The second of two quick taps is about what is being looked for.
    if (sent.status === 'sending') return false
    sent.status = 'sending'
    const { after, partner } = sent
    const isKnown =
      after === undefined ||
      (await this.client.look(partner)) ||
      // No message of theirs is known, and what the site refuses to show may still be empty.
      (after === 0 && (await this.client.isHidden(partner)))
    sent.status = 'error'
    if (!isKnown && !this.client.closed) void $modal.toast(t('Can not load data from server'))
    const isMissing = isKnown && this.has(sent)
    if (isMissing) this.drop(sent)
    return isMissing
  }

  /** The server has made this message of it, and of nothing else that says the same. */
  arrive(sent: Outgoing, message: Record<string, any>): void {
    const id = readInteger(message.iMessageId)
    this.drop(sent)
    this.taken.add(id)
    for (const other of this.to(sent.partner)) {
      // Of two that say the same, it may be the other one that has arrived: then this one's is still to be found.
      if (other.after! > sent.after! && this.client.isSame(other, message)) other.after = sent.after
    }
  }

  /** Takes out what the server has. `messages` are a part of a conversation. */
  settle(partner: Id, messages: Record<string, any>[]): void {
    for (const message of messages) {
      const id = readInteger(message.iMessageId)
      if (this.taken.has(id)) continue
      const all = this.to(partner).filter(sent => id > sent.after! && this.client.isSame(sent, message))
      // What is on its way is likelier than what was looked for before.
      const sent = all.find(({ status, isTold }) => status === 'sending' && !isTold) ?? all[0]
      if (sent) this.arrive(sent, message)
    }
    const ids = messages.map(({ iMessageId }) => readInteger(iMessageId)).filter(Boolean)
    // Nothing was missing between what was known before and these.
    for (const sent of this.to(partner)) if (sent.after! >= ids[0]!) sent.after = Math.max(sent.after!, ...ids)
  }
}
