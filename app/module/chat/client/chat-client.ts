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
 * How messages are received and sent, in each of the three kinds of chat.
 *
 * Receiving: an open conversation is loaded again every 15 seconds. New messages that a ping or the socket reports in
 * between are shown at once.
 *
 * Sending: a message stays in the outbox until the server has it. Meanwhile, it's shown at the end of its conversation as
 * "Sending…" or "not delivered". Messages to the same partner are sent one after the other.
 *
 * If the response to a message gets lost, the app loads the conversation. If the member has a new message there with the
 * same text, the sent message has arrived. Otherwise it's marked as not delivered, and only the member can send it again.
 * Before that, the app looks for it once more, so that the partner never gets a message twice.
 */

/** The number of conversations that are checked for missed messages at a time. */
const MOST_CHECKED = 5
/** The number of pages that are loaded at most to find the new messages of a conversation. */
const MOST_PAGES = 50
const MOST_TRIES = 8
const PAUSE = 5000
/** While a message is looked for in its conversation, the next one to the same partner waits no longer than this. */
const LONGEST_SEARCH = 30_000

const isOwn = ({ iSenderId }: Record<string, any>) => isSameId(iSenderId, $viewer.get('iUserId'))

/** Sends and receives the messages of a chat during one session. A subclass for each kind of server does the transport. */
export abstract class ChatClient extends ChatState {
  readonly outbox: Outbox
  /** The partners that were listed or whose conversation was opened, by id. */
  readonly partners = new Map<string, ChatPartner>()
  /** Emits new messages, oldest first. */
  readonly newMessages = markRaw(createEvent<Record<string, any>[]>())

  /** The ids of all messages that were received. */
  private readonly receivedIds = markRaw(new Set<number>())
  /**
   * The ids of the partners whose conversation was loaded. New messages from a ping aren't enough, because pings leave out
   * the member's own messages.
   */
  private readonly loadedPartners = markRaw(new Set<string>())

  constructor(kind: ChatKind) {
    super(kind)
    this.outbox = markRaw(new Outbox(this))
    watch(() => (device.isInBackground ? [] : this.outbox.getFailed()), this.showFailed, { immediate: true })
  }

  /** Starts to receive messages. */
  abstract start(): void

  /** Returns the text that the member is writing to a partner. */
  useDraft(partner: Id): Draft {
    return useDraft(`${this.kind.name} ${partner}`)
  }
  sendText(partner: Id, text: string): void {
    this.addToOutbox(partner, { text })
  }
  protected addToOutbox(partner: Id, written: Pick<Outgoing, 'text' | 'sticker' | 'photos'>): void {
    const name = readText(this.partners.get(String(partner))?.getTitle())
    this.outbox.add({ partner, name, ...written })
  }
  /** Sends an undelivered message again, as the latest one. Does nothing if the server may already have it. */
  async retry(sent: Outgoing): Promise<void> {
    if (await this.outbox.removeUndelivered(sent)) this.outbox.add({ ...sent, after: undefined, isTold: false })
  }
  /** Removes an undelivered message. Its text goes back into the text box, before what has been typed since. */
  async takeBack(sent: Outgoing): Promise<void> {
    if (!sent.text) return this.outbox.remove(sent)
    if (!(await this.outbox.removeUndelivered(sent))) return
    const { held } = this.useDraft(sent.partner)
    held.text = [sent.text, held.text].filter(Boolean).join('\n')
  }

  isConnected(): boolean {
    return device.isOnline
  }
  /** Waits until the message can be sent. Returns false if it can't, for example if the upload of a photo has failed. */
  protected async prepareToSend(_sent: Outgoing): Promise<boolean> {
    await until(() => this.isConnected() || this.closed)
    return true
  }
  protected abstract sendToServer(sent: Outgoing): Promise<void>

  /** Sends a message of the outbox. Resolves when the next one to the same partner may be sent. */
  async transmit(sent: Outgoing): Promise<void> {
    const partner = String(sent.partner)
    let isReady = await this.prepareToSend(sent)
    // It was already sent before the app was closed, so this only finds out whether it has arrived.
    if (sent.after !== undefined) return this.findOrFail(sent)
    // If the response gets lost, the message is looked for among those after the newest known one. So the conversation must
    // be loaded before the message is sent.
    if (isReady && !this.loadedPartners.has(partner))
      isReady = (await this.loadFirst(partner)) && (await this.prepareToSend(sent))
    if (!isReady) return void (sent.status = 'error')
    // `lastReadIds` is stored on the device, so it helps if the site refuses to show the conversation now.
    sent.after = Math.max(this.newestIds.get(partner) ?? 0, this.lastReadIds[partner] ?? 0)
    storeEntered()
    await this.sendToServer(sent)
  }
  /**
   * Called when no response can be expected any more. Looks for the message in its conversation, twice with a pause, and
   * marks it as not delivered if it isn't there. Resolves after 30 seconds at the latest, even if the search goes on.
   */
  protected async findOrFail(sent: Outgoing): Promise<void> {
    const find = async () => {
      await this.loadNewsWithRetries(sent.partner)
      if (this.outbox.has(sent)) await wait(PAUSE).then(() => this.loadNewsWithRetries(sent.partner))
      sent.status = 'error'
    }
    await Promise.race([find(), until(() => !this.outbox.has(sent)), wait(LONGEST_SEARCH)])
  }

  isSame(sent: Outgoing, message: Record<string, any>): boolean {
    return isOwn(message) && isSame(sent, this.restoreTyped(message))
  }
  /** Undoes what the server has changed in a text of the member's, so that it can be compared with what was typed. */
  protected restoreTyped(message: Record<string, any>): Record<string, any> {
    return message
  }

  /** Shows a toast for the first undelivered message to a partner. For more, the note in the list of partners is enough. */
  private showFailed(failed: Outgoing[]): void {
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

  /** Loads the latest pages of a conversation, back to the message with the id `after`. Undefined if one of them fails. */
  private async loadSince(partner: Id, after: number): Promise<Record<string, any>[] | undefined> {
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

  /** Loads the messages with a partner that aren't known yet, and handles them as new. Returns false on failure. */
  async loadNews(partner: Id): Promise<boolean> {
    const known = [this.newestIds.get(String(partner)), ...this.outbox.getAllTo(partner).map(({ after }) => after)]
    // Infinity if no message is known yet. Then only the latest page is loaded, and nothing in it counts as new.
    const since = Math.min(...known.map(id => id ?? Infinity))
    const rows = await this.loadSince(partner, since)
    if (!rows || this.closed) return false
    this.onPageLoaded(partner, rows)
    const news = rows.filter(({ iMessageId }) => readInteger(iMessageId) > since)
    this.receive(news.map(message => ({ iReceiverId: partner, ...message })))
    return true
  }
  /** Tries `loadNews` several times. Returns false if it always fails, because the site may refuse for good. */
  private async loadNewsWithRetries(partner: Id): Promise<boolean> {
    for (let tries = 1; ; tries++) {
      await until(() => !isInactive())
      if (await this.loadNews(partner)) return true
      if (tries === MOST_TRIES || this.closed) return false
      await wait(PAUSE * tries)
    }
  }
  /** Returns whether the site refuses to show the conversation. It may do so while there are no messages. */
  async isHidden(partner: Id): Promise<boolean> {
    const { api } = this.kind.thread
    const query = this.getThreadQuery(partner)
    const via = () => this.load(api)(query, {})!.catch(ifRefused(() => ({ isHidden: true })))
    const reply = await this.request(api, query, { kind: 'poll', via })
    return !!reply?.isHidden
  }
  /** Loads a conversation for the first time. Also returns true if the site refuses to show it. */
  private async loadFirst(partner: Id): Promise<boolean> {
    return (await this.loadNews(partner)) || (await this.isHidden(partner)) || this.loadNewsWithRetries(partner)
  }
  /** Checks the latest of these conversations for unreported messages, such as the member's own from another device. */
  protected async checkForNews(partners: Id[]): Promise<void> {
    for (const partner of partners.slice(-MOST_CHECKED)) await this.loadNews(partner)
  }

  /** Called with each loaded page of a conversation. */
  onPageLoaded(partner: Id, messages: Record<string, any>[]): void {
    this.loadedPartners.add(String(partner))
    this.processMessages(partner, messages)
  }
  /** Updates the outbox, and what is unread, from messages of a conversation. */
  private processMessages(partner: Id, messages: Record<string, any>[]): void {
    this.updateNewestId(partner, messages)
    this.outbox.removeDelivered(partner, messages)
    // If the member has sent the last message from another device, they have read the conversation there. A message from
    // this device doesn't prove that, because the partner may have written while it was waiting for the network.
    const last = messages.findLast(({ iMessageId }) => !this.outbox.confirmedIds.has(readInteger(iMessageId)))
    const isNewest = readInteger(messages.at(-1)?.iMessageId) === this.newestIds.get(String(partner))
    if (!isNewest || !last || !isOwn(last)) return
    this.removeUnread(partner)
    this.markRead(partner, [last])
  }

  /** Returns the id of the partner in whose conversation the message is. Undefined if the server doesn't send it. */
  getPartnerId(message: Record<string, any>): Id {
    return isOwn(message) ? message.iReceiverId : message.iSenderId
  }

  /** Handles new messages from the server, which may send the same one twice. */
  protected receive(messages: Record<string, any>[]): void {
    const isNew = (id: number) => !this.receivedIds.has(id) && !!this.receivedIds.add(id)
    const withPartner = messages.filter(message => isSet(this.getPartnerId(message)))
    const news = withPartner.filter(({ iMessageId }) => readInteger(iMessageId) && isNew(readInteger(iMessageId)))
    // A message without an id only says that there is a new one, so the conversation is loaded.
    for (const message of withPartner.filter(({ iMessageId }) => !readInteger(iMessageId))) {
      if (!isOwn(message)) this.setUnread(message.iSenderId)
      void this.loadNews(this.getPartnerId(message))
    }
    let hasUnread = false
    for (const message of news) {
      const partner = this.getPartnerId(message)
      const isUnread = !isOwn(message) && readInteger(message.iMessageId) > (this.lastReadIds[String(partner)] ?? 0)
      this.processMessages(partner, [message])
      if (isUnread) this.setUnread(partner)
      hasUnread ||= isUnread
    }
    this.newMessages.emit(news)
    if (hasUnread && this.shouldAnnounce() && this.getVibrateStatus() === 'on' && !device.isInBackground)
      $modal.vibrate(100)
  }
}
