import { reactive, shallowReactive } from 'vue'
import { type Id, isSameId, readInteger } from '@/global/request/values'
import { isRecent } from '@/global/device/clock'
import { isPhotoExpected, waitForExpectedPhotos } from '@/global/visit/picks'
import { keepInput } from '@/global/visit/restore-entered'
import { storeEntered } from '@/global/visit/stored-entered'
import type { ChatClient } from './chat-client'
import { countLostPhotos, Outgoing, type Written } from './outgoing'

/** After a restart of the app, unsent messages that are older than this are only sent if the member taps "Try again". */
const LONGEST_WAIT = 3600_000
/** Only this many of the `confirmedIds` are stored, the latest ones. */
const MOST_STORED_IDS = 100

/** Reads what older versions of the app have stored: a `status` in place of the state, and `after` only once it was sent. */
function readOldState({ status, after }: Pick<Outgoing, 'status'> & { after?: number }): Outgoing['state'] {
  const wasSent = after !== undefined
  if (status === 'sending') return wasSent ? 'sent' : 'waiting'
  return wasSent ? 'lost' : 'failed'
}
function toOutgoing(stored: Outgoing): Outgoing {
  const { status: _, ...fields } = stored
  return reactive(new Outgoing({ ...fields, state: stored.state ?? readOldState(stored) }))
}

/**
 * Holds the messages that the member has sent until the server has them, also across restarts of the app. `chat-client.ts`
 * describes how they are sent, and found again if a response is lost.
 */
export class Outbox {
  readonly all: Outgoing[] = reactive([])
  /**
   * The ids that the server has given to messages from this outbox. Without them, one message on the server could be taken for
   * two sent ones with the same text. They also tell whether the member has answered from this device or from another one,
   * also after a restart.
   */
  readonly confirmedIds = shallowReactive(new Set<number>())
  /** For each partner, a promise that resolves once the latest message is sent. The next message waits for it. */
  private readonly pending = new Map<string, Promise<void>>()

  constructor(private readonly client: ChatClient) {
    const { name } = client.kind
    keepInput({
      place: `${name} confirmed`,
      read: () => (this.confirmedIds.size ? [...this.confirmedIds].slice(-MOST_STORED_IDS) : undefined),
      write: (ids: number[]) => ids.forEach(id => this.confirmedIds.add(id)),
    })
    keepInput({
      place: `${name} outbox`,
      showsLostFiles: true,
      read: () => (this.all.length ? { all: this.all } : undefined),
      write: ({ all }: { all: Outgoing[] }) => all.forEach(stored => this.restore(toOutgoing(stored))),
    })
  }

  /** Puts a message back after a restart of the app. Goes on sending it, unless it's too old or lacks photos. */
  private restore(sent: Outgoing): void {
    const canSend = isRecent(sent.time, LONGEST_WAIT) && !countLostPhotos(sent)
    if (sent.state === 'waiting' && !canSend) sent.state = 'failed'
    this.all.push(sent)
    if (sent.status === 'sending') void this.enqueue(sent)
  }

  getAllTo(partner: Id): Outgoing[] {
    return this.all.filter(sent => isSameId(sent.partner, partner))
  }
  /** Returns the messages to a partner that the server may have already. */
  getSentTo(partner: Id): Outgoing[] {
    return this.getAllTo(partner).filter(sent => sent.mayHaveArrived)
  }
  getFailed(): Outgoing[] {
    return this.all.filter(({ status }) => status === 'error')
  }
  hasFailed(partner: Id): boolean {
    return this.getFailed().some(sent => isSameId(sent.partner, partner))
  }

  send(written: Written): void {
    const key = Math.max(0, ...this.all.map(({ key }) => key)) + 1
    this.sendAsLatest(reactive(new Outgoing({ ...written, key })))
  }
  /** Sends a failed message again, as the latest one. */
  resend(sent: Outgoing): void {
    this.remove(sent)
    this.sendAsLatest(Object.assign(sent, { state: 'waiting', time: Date.now(), isTold: false }))
  }
  private sendAsLatest(sent: Outgoing): void {
    this.all.push(sent)
    void this.enqueue(sent)
    // Stored at once, since the app may be closed before the message is sent.
    storeEntered()
  }
  remove(sent: Outgoing): void {
    const index = this.all.indexOf(sent)
    if (index >= 0) this.all.splice(index, 1)
  }

  /** Schedules a message to be sent after all earlier ones to the same partner. */
  private async enqueue(sent: Outgoing): Promise<void> {
    if (!sent.photos && isPhotoExpected()) await this.moveBehindPhotos(sent)
    const partner = String(sent.partner)
    const lastDelivery = this.pending.get(partner) ?? Promise.resolve()
    const delivery = lastDelivery.then(() => this.client.deliver(sent))
    this.pending.set(partner, delivery.catch(console.error))
  }
  /** Waits until the photos that were picked before this text are in the outbox. Then moves the text behind them. */
  private async moveBehindPhotos(sent: Outgoing): Promise<void> {
    await waitForExpectedPhotos()
    this.all.push(...this.all.splice(this.all.indexOf(sent), 1))
  }

  /** Removes a sent message, because the server has it under this id. */
  markDelivered(sent: Outgoing, id: number): void {
    sent.state = 'delivered'
    this.remove(sent)
    this.confirmedIds.add(id)
  }
  /** Removes what is among `messages` from the outbox. These must be consecutive messages of the conversation. */
  removeDelivered(partner: Id, messages: Record<string, any>[]): void {
    const ids = messages.map(({ iMessageId }) => readInteger(iMessageId)).filter(Boolean)
    for (const message of messages) {
      const id = readInteger(message.iMessageId)
      if (this.confirmedIds.has(id)) continue
      const earlier = this.getSentTo(partner).filter(({ after }) => after < id)
      const sent = this.client.findOriginal(message, earlier)
      if (sent) this.markDelivered(sent, id)
    }
    const [oldestId = Infinity] = ids
    for (const sent of this.getSentTo(partner)) {
      // If `messages` doesn't reach back to `after`, there may be a copy in the gap between them.
      const hasGap = sent.after < oldestId
      // The remaining sent messages have no copy among these, so the next search starts after the last one.
      if (!hasGap) sent.after = Math.max(sent.after, ...ids)
    }
  }
}
