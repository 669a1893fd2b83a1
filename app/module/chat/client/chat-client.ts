import { markRaw, watch } from 'vue'
import type { Query } from '@/global/base/list/paging'
import { type Id, isSameId, isSet, readInteger, readRows, readText } from '@/global/request/values'
import { type Draft, useDraft } from '@/global/visit/draft'
import { storeEntered } from '@/global/visit/stored-entered'
import { isInactive } from '@/global/device/pace'
import { device } from '@/global/device/state'
import { $modal } from '@/global/dialog/modal'
import { createEvent } from '@/global/events'
import { t, withLabel } from '@/global/language/language'
import { ifRefused } from '@/global/request/reply'
import { $viewer } from '@/global/session/viewer'
import type { ChatPartner } from '../list/partner'
import type { ChatKind } from './chat-kinds'
import { ChatState } from './chat-state'
import { isSame } from './likeness'
import { Outbox } from './outbox'
import type { Outgoing } from './outgoing'
import { until, wait } from './until'

/*
 * How a chat works, whichever of the three the site has.
 *
 * A conversation is what its server says when it's read. While it's open, that happens every 15 seconds. What a ping or
 * a socket tells in between is shown at once.
 *
 * What the member writes stands behind all that, until the server has it: "Sending…", then perhaps "not delivered". It
 * leaves the phone once, in its order. If no answer comes, the conversation tells: a message of the member's own with the
 * same words, and newer than all that was known before, is this one. Where that isn't certain, it stays, and the member
 * decides. Only they send something again, and even then it's looked for first.
 */

/** So many conversations are looked at for what nobody has told, and so many pages of one. */
const MOST_MISSED = 5
const MOST_PAGES = 50
const MOST_LOOKS = 8
const PAUSE = 5000
const LONGEST_SEARCH = 30_000

const isOwn = ({ iSenderId }: Record<string, any>) => isSameId(iSenderId, $viewer.get('iUserId'))

/** What the member writes in a chat during one session, and what comes. How it travels is up to the subclasses. */
export abstract class ChatClient extends ChatState {
  readonly outbox: Outbox
  /** All that the list has shown, by their ids. */
  readonly partners = new Map<string, ChatPartner>()
  /** New messages, in their order. */
  readonly arrived = markRaw(createEvent<Record<string, any>[]>())

  private readonly seen = markRaw(new Set<number>())
  /** The partners whose conversation was read: news alone may lack what the member has said. */
  private readonly known = markRaw(new Set<string>())

  constructor(kind: ChatKind) {
    super(kind)
    this.outbox = markRaw(new Outbox(this))
    watch(() => (device.isInBackground ? [] : this.outbox.getFailed()), this.tellFailed, { immediate: true })
  }

  /** Begins to follow what comes. */
  abstract start(): void

  /** What is being written to a partner. */
  useDraft(partner: Id): Draft {
    return useDraft(`${this.kind.name} ${partner}`)
  }
  sendText(partner: Id, text: string): void {
    this.write(partner, { text })
  }
  protected write(partner: Id, written: Pick<Outgoing, 'text' | 'sticker' | 'photos'>): void {
    const name = readText(this.partners.get(String(partner))?.getTitle())
    this.outbox.add({ partner, name, ...written })
  }
  /** It stands behind what was written since. */
  async retry(sent: Outgoing): Promise<void> {
    if (await this.outbox.recall(sent)) this.outbox.add({ ...sent, after: undefined, isTold: false })
  }
  /** Takes back what wasn't delivered. A text goes into the box, before what has been typed since. */
  async takeBack(sent: Outgoing): Promise<void> {
    if (!sent.text) return this.outbox.drop(sent)
    if (!(await this.outbox.recall(sent))) return
    const { held } = this.useDraft(sent.partner)
    held.text = [sent.text, held.text].filter(Boolean).join('\n')
  }

  isConnected(): boolean {
    return device.isOnline
  }
  /** Ends once it can leave. Answers false if it can't. */
  protected async prepare(_sent: Outgoing): Promise<boolean> {
    await until(() => this.isConnected() || this.closed)
    return true
  }
  /** Sends it to the chat's server. */
  protected abstract deliver(sent: Outgoing): Promise<void>

  /** Ends when the next one may leave. */
  async transmit(sent: Outgoing): Promise<void> {
    const partner = String(sent.partner)
    let isReady = await this.prepare(sent)
    // It had left before the app ended.
    if (sent.after !== undefined) return this.giveUp(sent)
    // It could never be found where one doesn't know what was there before.
    if (isReady && !this.known.has(partner)) isReady = (await this.meet(partner)) && (await this.prepare(sent))
    if (!isReady) return void (sent.status = 'error')
    // What was read before the app ended is older in any case, also where the site refuses to show it just now.
    sent.after = Math.max(this.ends.get(partner) ?? 0, this.read[partner] ?? 0)
    storeEntered()
    await this.deliver(sent)
  }
  /**
   * For when no answer will come any more: it's in its conversation now or soon, or it isn't delivered. As long as that
   * can't be read, nobody knows. The next one may leave all the same.
   */
  protected async giveUp(sent: Outgoing): Promise<void> {
    const find = async () => {
      await this.insist(sent.partner)
      if (this.outbox.has(sent)) await wait(PAUSE).then(() => this.insist(sent.partner))
      sent.status = 'error'
    }
    await Promise.race([find(), until(() => !this.outbox.has(sent)), wait(LONGEST_SEARCH)])
  }

  isSame(sent: Outgoing, message: Record<string, any>): boolean {
    return isOwn(message) && isSame(sent, this.readOwn(message))
  }
  /** Takes back what the server has made of the member's words, so that they can be compared. */
  protected readOwn(message: Record<string, any>): Record<string, any> {
    return message
  }

  /** Once for each partner: from then on the list of partners shows it. */
  private tellFailed(failed: Outgoing[]): void {
    const isKnown = ({ partner }: Outgoing) =>
      this.isCurrent(partner) || failed.some(other => other.isTold && isSameId(other.partner, partner))
    const news = failed.filter(sent => !isKnown(sent))
    for (const sent of failed) sent.isTold = true
    const names = [...new Set(news.map(({ name }) => name).filter(Boolean))].join(', ')
    const text = 'Message was not delivered'
    if (news.length) void $modal.toast(names ? withLabel(text, names) : t(text))
  }

  getThreadQuery(partner: Id): Query {
    return this.kind.thread.data(partner, this.getIdentity())
  }

  /** All that was said in a conversation behind this message. Nothing, if a page of it doesn't come. */
  private async readSince(partner: Id, after: number): Promise<Record<string, any>[] | undefined> {
    const { api, past, getRows = (reply: unknown) => reply } = this.kind.thread
    const read = async (api: string, query: Query) => {
      const reply = await this.poll(api, query)
      return reply && readRows(getRows(reply))
    }
    const query = this.getThreadQuery(partner)
    let rows = await read(api, query)
    const most = past ? 2 : MOST_PAGES
    for (let pages = 1; rows && pages < most; pages++) {
      const iMaxId = rows[0]?.iMessageId
      if (readInteger(iMaxId) <= after) return rows
      const older = await (past
        ? read(past.api, past.data(partner, this.getIdentity()))
        : read(api, { ...query, iMaxId }))
      if (!older?.length) return older && rows
      rows = [...older, ...rows]
    }
    return rows
  }

  /** Reads what was said with a partner since all that is known. Answers whether that has come. */
  async look(partner: Id): Promise<boolean> {
    const known = [this.ends.get(String(partner)), ...this.outbox.to(partner).map(({ after }) => after)]
    const since = Math.min(...known.map(id => id ?? Infinity))
    const rows = await this.readSince(partner, since)
    if (!rows || this.closed) return false
    this.notePage(partner, rows)
    const news = rows.filter(({ iMessageId }) => readInteger(iMessageId) > since)
    this.receive(news.map(message => ({ iReceiverId: partner, ...message })))
    return true
  }
  /** On a bad line, not even the conversation comes at once. The site may also refuse to show it for good. */
  private async insist(partner: Id): Promise<boolean> {
    for (let looks = 1; ; looks++) {
      await until(() => !isInactive())
      if (await this.look(partner)) return true
      if (looks === MOST_LOOKS || this.closed) return false
      await wait(PAUSE * looks)
    }
  }
  /** Whether the site refuses to show what was said. It may do so as long as that is nothing. */
  async isHidden(partner: Id): Promise<boolean> {
    const { api } = this.kind.thread
    const query = this.getThreadQuery(partner)
    const via = () => this.load(api)(query, {})!.catch(ifRefused(() => ({ isHidden: true })))
    const reply = await this.ask(api, query, { kind: 'poll', via })
    return !!reply?.isHidden
  }
  /** Reads what was said before, if there is anything to be had. */
  private async meet(partner: Id): Promise<boolean> {
    return (await this.look(partner)) || (await this.isHidden(partner)) || this.insist(partner)
  }
  /** Finds out who has written or was answered elsewhere, although nothing has told. */
  protected async lookAt(partners: Id[]): Promise<void> {
    for (const partner of partners.slice(-MOST_MISSED)) await this.look(partner)
  }

  /** To be told of each page of a conversation that has come. */
  notePage(partner: Id, messages: Record<string, any>[]): void {
    this.known.add(String(partner))
    this.learn(partner, messages)
  }
  private learn(partner: Id, messages: Record<string, any>[]): void {
    this.noteEnd(partner, messages)
    this.outbox.settle(partner, messages)
    // What the member has answered elsewhere is read. What they write here may have waited for the network.
    const last = messages.findLast(({ iMessageId }) => !this.outbox.taken.has(readInteger(iMessageId)))
    const isNewest = readInteger(messages.at(-1)?.iMessageId) === this.ends.get(String(partner))
    if (!isNewest || !last || !isOwn(last)) return
    this.removeUnread(partner)
    this.markRead(partner, [last])
  }

  /** With whom the member talks there, if the server says so. */
  getPartner(message: Record<string, any>): Id {
    return isOwn(message) ? message.iReceiverId : message.iSenderId
  }

  /** Takes over news from the server, which may tell them twice. */
  protected receive(messages: Record<string, any>[]): void {
    const isNew = (id: number) => !this.seen.has(id) && !!this.seen.add(id)
    const told = messages.filter(message => isSet(this.getPartner(message)))
    const news = told.filter(({ iMessageId }) => readInteger(iMessageId) && isNew(readInteger(iMessageId)))
    // Without an id, one only says that there is something to read.
    for (const message of told.filter(({ iMessageId }) => !readInteger(iMessageId))) {
      if (!isOwn(message)) this.setUnread(message.iSenderId)
      void this.look(this.getPartner(message))
    }
    let hasUnread = false
    for (const message of news) {
      const partner = this.getPartner(message)
      const isUnread = !isOwn(message) && readInteger(message.iMessageId) > (this.read[String(partner)] ?? 0)
      this.learn(partner, [message])
      if (isUnread) this.setUnread(partner)
      hasUnread ||= isUnread
    }
    this.arrived.emit(news)
    if (hasUnread && this.isHeard() && this.getVibrateStatus() === 'on' && !device.isInBackground) $modal.vibrate(100)
  }
}
