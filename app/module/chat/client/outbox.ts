import { onScopeDispose, reactive, shallowReactive } from 'vue'
import { type Id, isSameId, readInteger } from '@/global/request/values'
import { isRecent } from '@/global/device/clock'
import { waitForPicks, isPhotoPending } from '@/global/visit/picks'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { keepInput } from '@/global/visit/restore-entered'
import { storeEntered } from '@/global/visit/stored-entered'
import type { ChatClient } from './chat-client'
import { countLostPhotos, type Outgoing, wasSent } from './outgoing'

/** After a restart of the app, unsent messages that are older than this are only sent if the member taps "Try again". */
const LONGEST_WAIT = 3600_000
/** Only this many of the `confirmedIds` are stored, the latest ones. */
const MOST_STORED_IDS = 100

/** Leaves out the places of photos on the device, because their files are gone after a restart of the app. */
const toStored = (sent: Outgoing) => ({ ...sent, photos: sent.photos?.map(({ file }) => ({ file })) })

/**
 * Holds the messages that the member has sent until the server has them, also across restarts of the app. `chat-client.ts`
 * describes how they are sent, and found again if a response is lost.
 */
export class Outbox {
  readonly all: Outgoing[] = reactive([])
  /**
   * The ids that the server has given to messages from this outbox. A message with one of these ids can't confirm another
   * sent message with the same text. It also doesn't prove that the member has read what their partner wrote before it, so the
   * ids are needed after a restart, too.
   */
  readonly confirmedIds = shallowReactive(new Set<number>())
  /** For each partner, a promise that resolves once the latest message is sent. The next message waits for it. */
  private readonly pending = new Map<string, Promise<void>>()

  constructor(private readonly client: ChatClient) {
    const { name } = client.kind
    const stopKeepingIds = keepInput({
      place: `${name} confirmed`,
      read: () => (this.confirmedIds.size ? [...this.confirmedIds].slice(-MOST_STORED_IDS) : undefined),
      write: (ids: number[]) => ids.forEach(id => this.confirmedIds.add(id)),
    })
    const stopKeepingMessages = keepInput({
      place: `${name} outbox`,
      read: () => (this.all.length ? { all: this.all.map(toStored) } : undefined),
      write: ({ all }: { all: Outgoing[] }) => all.forEach(sent => this.restore(sent)),
    })
    onScopeDispose(() => {
      stopKeepingIds()
      stopKeepingMessages()
    })
  }

  /** Puts a stored message back after a restart of the app. Goes on sending it, unless it's too old or lacks photos. */
  private restore(stored: Outgoing): void {
    const sent = reactive(stored)
    const canSend = isRecent(sent.time, LONGEST_WAIT) && !countLostPhotos(sent)
    // If it was sent before, `ChatClient` only looks for it on the server, and that's always possible.
    if (!wasSent(sent) && !canSend) sent.status = 'error'
    this.all.push(sent)
    if (sent.status === 'sending') void this.enqueue(sent)
  }

  getAllTo(partner: Id): Outgoing[] {
    return this.all.filter(sent => isSameId(sent.partner, partner))
  }
  /** Returns the messages to a partner of which the server may have a copy. */
  getSentTo(partner: Id) {
    return this.getAllTo(partner).filter(wasSent)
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
    const sent: Outgoing = reactive({ ...written, key, time: Date.now(), status: 'sending' })
    this.all.push(sent)
    void this.enqueue(sent)
    // Stored at once, since the app may be closed before the message is sent.
    storeEntered()
  }
  remove(sent: Outgoing): void {
    if (this.has(sent)) this.all.splice(this.all.indexOf(sent), 1)
  }

  /** Schedules a message to be sent after all earlier ones to the same partner. */
  private async enqueue(sent: Outgoing): Promise<void> {
    if (!sent.photos && isPhotoPending()) await this.moveBehindPhotos(sent)
    const partner = String(sent.partner)
    const lastDelivery = this.pending.get(partner) ?? Promise.resolve()
    const delivery = lastDelivery.then(() => this.client.deliver(sent))
    this.pending.set(partner, delivery.catch(console.error))
  }
  /** Waits until the photos that were picked before this text are in the outbox. Then moves the text behind them. */
  private async moveBehindPhotos(sent: Outgoing): Promise<void> {
    await waitForPicks().catch(() => {})
    this.all.push(...this.all.splice(this.all.indexOf(sent), 1))
  }

  /**
   * Takes an undelivered message out of the outbox, so that the member can use it again. Returns false if the server has it
   * after all, or if that can't be found out.
   */
  async withdraw(sent: Outgoing): Promise<boolean> {
    // The status changes during the search, so that the message shows as "Sending…", and a second tap does nothing.
    if (sent.status === 'sending') return false
    sent.status = 'sending'
    const mayHaveArrived = wasSent(sent) && !(await this.removeArrived(sent))
    sent.status = 'error'
    if (mayHaveArrived && !this.client.closed) void $modal.toast(t('Can not load data from server'))
    const isUndelivered = !mayHaveArrived && this.has(sent)
    if (isUndelivered) this.remove(sent)
    return isUndelivered
  }
  /** Removes a sent message from the outbox if the server has it. Returns false if that can't be found out. */
  private async removeArrived({ after, partner }: Outgoing): Promise<boolean> {
    if (await this.client.loadNewMessages(partner)) return true
    // The site refuses to show a conversation without messages. So if this one was empty before the message was sent,
    // and the site still refuses, the message hasn't arrived.
    const wasEmpty = after === 0
    return wasEmpty && this.client.isConversationHidden(partner)
  }

  /** Removes a sent message, because the server has it as `message`. */
  removeConfirmed(sent: Outgoing, message: Record<string, any>): void {
    this.remove(sent)
    this.confirmedIds.add(readInteger(message.iMessageId))
    for (const other of this.getSentTo(sent.partner)) {
      // If `other` has the same text, `message` may really be its copy. The copy of `sent` is then an older message,
      // which must now confirm `other`. So the search for `other` starts as far back as the one for `sent`.
      if (other.after > sent.after! && this.client.isCopyOf(message, other)) other.after = sent.after!
    }
  }

  /** Removes what is among `messages` from the outbox. These must be consecutive messages of the conversation. */
  removeDelivered(partner: Id, messages: Record<string, any>[]): void {
    for (const message of messages) {
      const id = readInteger(message.iMessageId)
      if (this.confirmedIds.has(id)) continue
      const matches = this.getSentTo(partner).filter(sent => id > sent.after && this.client.isCopyOf(message, sent))
      // If several sent messages match, it's more likely the one that is being sent now than one that has failed before.
      const hasNeverFailed = ({ status, isTold }: Outgoing) => status === 'sending' && !isTold
      const sent = matches.find(hasNeverFailed) ?? matches[0]
      if (sent) this.removeConfirmed(sent, message)
    }
    const ids = messages.map(({ iMessageId }) => readInteger(iMessageId)).filter(Boolean)
    const [oldestId = Infinity] = ids
    for (const sent of this.getSentTo(partner)) {
      // If `messages` doesn't reach back to `after`, there may be a copy in the gap between them.
      const hasGap = sent.after < oldestId
      // `messages` has no copies of the remaining sent messages, so the next search for these starts after it.
      if (!hasGap) sent.after = Math.max(sent.after, ...ids)
    }
  }
}
