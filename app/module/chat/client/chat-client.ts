import { markRaw, watch } from 'vue'
import type { Query } from '@/global/base/list/paging'
import { type Id, isSameId, isSet, readInteger, tryReadList, readText } from '@/global/request/values'
import { type Draft, useDraft } from '@/global/visit/draft'
import { storeEntered } from '@/global/visit/stored-entered'
import { isInBackgroundOrOffline } from '@/global/device/pace'
import { device } from '@/global/device/state'
import { $modal } from '@/global/dialog/modal'
import { createEvent } from '@/global/events'
import { t, withLabel } from '@/global/language/language'
import { ifRefused } from '@/global/request/reply'
import { $viewer } from '@/global/session/viewer'
import type { ChatPartner } from '../list/partner'
import { type ChatKind, historyRequest } from './chat-kinds'
import { ChatState } from './chat-state'
import { findOriginal } from './is-copy-of'
import { Outbox } from './outbox'
import type { Outgoing, Written } from './outgoing'
import { until, wait } from './until'

/*
 * How messages are received and sent, in each of the three kinds of chat.
 *
 * Receiving: an open conversation is loaded again every 15 seconds. New messages that a ping or the socket reports in
 * between are shown at once.
 *
 * Sending: a message stays in the outbox until the server has it. Meanwhile, it's shown at the end of its conversation as
 * "Sending…" or "not delivered". `outgoing.ts` lists the states that it can have. Messages to the same partner are sent one
 * after the other.
 *
 * If the response to a message gets lost, the app loads the conversation. If the member has a new message there with the
 * same text, the sent message has arrived. Otherwise it's shown as not delivered, and the member can send it again. The app
 * then first looks for it once more, so that the partner never gets a message twice.
 */

/** Only this many conversations are checked for missed messages at a time. */
const MOST_CHECKED = 5
/** To find the new messages of a conversation, the app loads no more than this many pages. */
const MOST_PAGES = 50
/** A conversation that can't be loaded is requested this many times, each time after a longer pause. */
const MOST_TRIES = 8
const PAUSE = 5000
/** While the app looks for a lost message, it holds back the next one to the same partner, but no longer than this. */
const LONGEST_SEARCH = 30_000

const isOwn = ({ iSenderId }: Record<string, any>) => isSameId(iSenderId, $viewer.get('iUserId'))

/** Sends and receives the messages of a chat during one session. Its subclasses exchange them with the server. */
export abstract class ChatClient extends ChatState {
  readonly outbox: Outbox
  /** The partners that were listed or whose conversation was opened, by id. */
  readonly partners = new Map<string, ChatPartner>()
  /** Emitted with new messages, oldest first. */
  readonly newMessages = markRaw(createEvent<Record<string, any>[]>())

  /** The ids of all messages that were received. */
  private readonly receivedIds = markRaw(new Set<number>())

  constructor(kind: ChatKind) {
    super(kind)
    this.outbox = markRaw(new Outbox(this))
    // Failures in the background are reported when the member comes back to the app.
    watch(() => (device.isInBackground ? [] : this.outbox.getFailed()), this.reportNewFailures, { immediate: true })
  }

  /** Starts to receive messages. */
  abstract start(): void

  /** Returns the text that the member is writing to a partner. */
  useDraft(partner: Id): Draft {
    return useDraft(`${this.kind.name} ${partner}`)
  }
  sendText(partner: Id, text: string): void {
    this.sendViaOutbox(partner, { text })
  }
  protected sendViaOutbox(partner: Id, written: Omit<Written, 'partner' | 'name'>): void {
    const name = readText(this.partners.get(String(partner))?.getTitle())
    this.outbox.send({ partner, name, ...written })
  }
  /** Sends an undelivered message again, as the latest one. Does nothing if the server may already have it. */
  async retry(sent: Outgoing): Promise<void> {
    await this.recheckLostMessage(sent)
    if (sent.state === 'failed') this.outbox.resend(sent)
  }
  /** Moves the text of an undelivered message back into the text box, before what has been typed since. */
  async moveToDraft(sent: Outgoing): Promise<void> {
    await this.recheckLostMessage(sent)
    if (sent.state !== 'failed') return
    this.outbox.remove(sent)
    const { entered } = this.useDraft(sent.partner)
    entered.text = [sent.text, entered.text].filter(Boolean).join('\n')
  }
  /**
   * Looks for a lost message once more, because the member wants to use it again. After that, its state is "delivered" or
   * "failed", or still "lost" if its conversation can't be loaded.
   */
  private async recheckLostMessage(sent: Outgoing): Promise<void> {
    if (sent.state !== 'lost') return
    // During the search, it's shown as "Sending…", and a second tap does nothing.
    sent.state = 'sent'
    // The site refuses to show a conversation without messages. So if this one was empty before the message was sent,
    // and the site still refuses, the message hasn't arrived.
    const wasEmpty = sent.after === 0
    const { partner } = sent
    const isOutcomeKnown =
      (await this.loadNewMessages(partner)) || (wasEmpty && (await this.isConversationHidden(partner)))
    // If the message was among the new ones, it's "delivered" by now.
    if (sent.state !== 'sent') return
    sent.state = isOutcomeKnown ? 'failed' : 'lost'
    if (!isOutcomeKnown) void $modal.toast(t('Can not load data from server'))
  }

  isConnected(): boolean {
    return device.isOnline
  }
  /** Waits until the message can be sent. An override may return false, for example because an upload has failed. */
  protected async prepareToSend(_sent: Outgoing): Promise<boolean> {
    await until(this.isConnected)
    return true
  }
  protected abstract sendToServer(sent: Outgoing): Promise<void>

  /** Sends a message of the outbox. Resolves when the next one to the same partner may be sent. */
  async deliver(sent: Outgoing): Promise<void> {
    const isPrepared = await this.prepareToSend(sent)
    const wasSentBeforeRestart = sent.state !== 'waiting'
    // Sending it again could duplicate it.
    if (wasSentBeforeRestart) return this.checkDelivery(sent)
    const isReady = isPrepared && (await this.prepareDeliveryCheck(sent))
    sent.state = isReady ? 'sent' : 'failed'
    storeEntered()
    if (isReady) await this.sendToServer(sent)
  }
  /**
   * Sets `after` to the newest message that is known now. If the response gets lost, the app looks for the sent message among
   * those that are newer. So the conversation must have loaded before. Returns false if that fails.
   */
  private async prepareDeliveryCheck(sent: Outgoing): Promise<boolean> {
    const conversation = this.getConversation(sent.partner)
    if (!conversation.isLoaded) {
      // Prepares the message again, because the connection may be lost while the conversation loads.
      const isReady = (await this.loadConversation(sent.partner)) && (await this.prepareToSend(sent))
      if (!isReady) return false
    }
    // The site may refuse to show the conversation. Then only `lastReadId` may be known, which is stored on the device.
    sent.after = Math.max(conversation.newestId ?? 0, conversation.lastReadId)
    return true
  }
  /**
   * For a message that the server hasn't confirmed: looks for it in its conversation, twice with a pause. If it isn't there,
   * it's lost, unless the server has accepted it and only hasn't returned it. Resolves after 30 seconds at the latest, even if
   * the search goes on.
   */
  protected async checkDelivery(sent: Outgoing, isAccepted = false): Promise<void> {
    const search = async () => {
      await this.loadWithRetries(sent.partner)
      if (sent.state !== 'sent') return
      await wait(PAUSE)
      await this.loadWithRetries(sent.partner)
      if (sent.state !== 'sent') return
      if (isAccepted) this.outbox.remove(sent)
      else sent.state = 'lost'
    }
    const delivery = until(() => sent.state === 'delivered')
    await Promise.race([search(), delivery, wait(LONGEST_SEARCH)])
  }

  /** Returns which of the sent messages the server has returned as `message`, if any. */
  findOriginal(message: Record<string, any>, allSent: Outgoing[]): Outgoing | undefined {
    return isOwn(message) ? findOriginal(this.restoreTypedText(message), allSent) : undefined
  }
  /** Undoes what the server has changed in a text of the member's, so that it can be compared with what was typed. */
  protected restoreTypedText(message: Record<string, any>): Record<string, any> {
    return message
  }

  /**
   * Shows a toast with the names of the partners to whom messages weren't delivered. It leaves out those whose conversation is
   * open, and those for whom there was a toast before, because the list of partners marks them, too.
   */
  private reportNewFailures(failed: Outgoing[]): void {
    const wasTold = (partner: Id) => failed.some(other => other.isTold && isSameId(other.partner, partner))
    const toReport = failed.filter(({ partner }) => !this.isCurrent(partner) && !wasTold(partner))
    for (const sent of failed) sent.isTold = true
    if (!toReport.length) return
    const names = [...new Set(toReport.map(({ name }) => name).filter(Boolean))].join(', ')
    const text = 'Message was not delivered'
    void $modal.toast(names ? withLabel(text, names) : t(text))
  }

  getThreadQuery(partner: Id): Query {
    return this.kind.thread.data(partner, this.getIdentity())
  }

  /** Loads one page of a conversation. Returns undefined on failure. */
  private async loadPage(api: string, query: Query): Promise<Record<string, any>[] | undefined> {
    const reply = await this.poll(api, query)
    return reply && tryReadList(this.kind.thread.getRows(reply))
  }
  /**
   * Loads the latest pages of a conversation, back to the message with this id. With `Infinity`, loads only the latest page.
   * Returns undefined if one of the requests fails.
   */
  private async loadLatestPages(partner: Id, backToId: number): Promise<Record<string, any>[] | undefined> {
    const { api, isShort } = this.kind.thread
    const query = this.getThreadQuery(partner)
    let rows = await this.loadPage(api, query)
    // If the server has no older pages, the messages of the last week are the second and last page.
    const mostPages = isShort ? 2 : MOST_PAGES
    for (let pages = 1; rows && pages < mostPages; pages++) {
      // The first row may be a separator, which has no id.
      const iMaxId = rows.find(({ iMessageId }) => readInteger(iMessageId))?.iMessageId
      if (readInteger(iMaxId) <= backToId) break
      const olderRows = isShort
        ? await this.loadPage(historyRequest.api, historyRequest.data(partner, this.getIdentity()))
        : await this.loadPage(api, { ...query, iMaxId })
      if (!olderRows) return undefined
      if (!olderRows.length) break
      rows = [...olderRows, ...rows]
    }
    return rows
  }

  /** Loads the messages with a partner that aren't known yet. Returns false on failure. */
  async loadNewMessages(partner: Id): Promise<boolean> {
    // Goes back far enough to find the copies of sent messages, too. Each of them is newer than the message's `after`.
    const startIds = this.outbox.getSentTo(partner).map(({ after }) => after)
    const { newestId = Infinity } = this.getConversation(partner)
    const since = Math.min(newestId, ...startIds)
    const rows = await this.loadLatestPages(partner, since)
    if (!rows) return false
    this.updateFromPage(partner, rows)
    // No message was known before, so these are the conversation so far, and not new.
    if (since === Infinity) return true
    const added = rows.filter(({ iMessageId }) => readInteger(iMessageId) > since)
    // The messages of `chat` and `cometchat` don't name the receiver, whom `getPartnerId` needs.
    this.receive(added.map(message => ({ iReceiverId: partner, ...message })))
    return true
  }
  /** Calls `loadNewMessages` until it succeeds, but not for ever, because the site may always refuse it. */
  private async loadWithRetries(partner: Id): Promise<boolean> {
    for (let tries = 1; ; tries++) {
      await until(() => !isInBackgroundOrOffline())
      if (await this.loadNewMessages(partner)) return true
      if (tries === MOST_TRIES) return false
      await wait(PAUSE * tries)
    }
  }
  /** Returns whether the site refuses to show the conversation, which it may do while there are no messages. */
  async isConversationHidden(partner: Id): Promise<boolean> {
    const { api } = this.kind.thread
    const query = this.getThreadQuery(partner)
    const onRefused = ifRefused(() => ({ isHidden: true }))
    const request = () => this.post(api, query, { kind: 'background' }).catch(onRefused)
    const reply = await this.request(api, query, { kind: 'background', request })
    return !!reply?.isHidden
  }
  /** Loads a conversation for the first time. Returns true if it has loaded, or if the site refuses to show it. */
  private async loadConversation(partner: Id): Promise<boolean> {
    if (await this.loadNewMessages(partner)) return true
    if (await this.isConversationHidden(partner)) return true
    return this.loadWithRetries(partner)
  }
  /**
   * Loads messages that the server hasn't reported, such as the member's own from another device. Of a long list, only the last
   * partners are checked.
   */
  protected async loadMissed(partners: Id[]): Promise<void> {
    for (const partner of partners.slice(-MOST_CHECKED)) await this.loadNewMessages(partner)
  }

  /** Updates the outbox and the unread marks after a page of a conversation has loaded. */
  updateFromPage(partner: Id, messages: Record<string, any>[]): void {
    this.getConversation(partner).isLoaded = true
    this.updateFromMessages(partner, messages)
  }
  /** Removes delivered messages from the outbox, and marks the conversation as read if the member has answered. */
  private updateFromMessages(partner: Id, messages: Record<string, any>[]): void {
    this.updateNewestId(partner, messages)
    this.outbox.removeDelivered(partner, messages)
    // Older messages don't tell whether the member has read the latest ones.
    const hasNewest = readInteger(messages.at(-1)?.iMessageId) === this.getConversation(partner).newestId
    if (!hasNewest) return
    // If the member has sent the last message from another device, they have read the conversation there. A message from
    // this device doesn't prove that, because the partner may have written while it was waiting for the network.
    const isFromHere = (message: Record<string, any>) => this.outbox.confirmedIds.has(readInteger(message.iMessageId))
    const last = messages.findLast(message => !isFromHere(message))
    if (!last || !isOwn(last)) return
    this.removeUnread(partner)
    this.saveLastReadId(partner, [last])
  }

  /** Returns the id of the other member in the message's conversation. Undefined if the server hasn't sent it. */
  getPartnerId(message: Record<string, any>): Id {
    return isOwn(message) ? message.iReceiverId : message.iSenderId
  }

  /** Adds and announces messages that the server reports. It may report the same one several times. */
  protected receive(messages: Record<string, any>[]): void {
    const reported = messages.filter(message => isSet(this.getPartnerId(message)))
    const added = this.takeNewMessages(reported)
    // A message without an id only says that there is a new one, and the conversation must be loaded to show it.
    for (const message of reported.filter(({ iMessageId }) => !readInteger(iMessageId))) {
      if (!isOwn(message)) this.setUnread(message.iSenderId)
      void this.loadNewMessages(this.getPartnerId(message))
    }
    let hasUnread = false
    for (const message of added) {
      const partner = this.getPartnerId(message)
      this.updateFromMessages(partner, [message])
      const { lastReadId } = this.getConversation(partner)
      const isUnread = !isOwn(message) && readInteger(message.iMessageId) > lastReadId
      if (isUnread) this.setUnread(partner)
      hasUnread ||= isUnread
    }
    this.newMessages.emit(added)
    if (hasUnread && this.shouldVibrate()) $modal.vibrate(100)
  }
  /** Returns the messages that have an id and weren't received before. From now on, they count as received. */
  private takeNewMessages(messages: Record<string, any>[]): Record<string, any>[] {
    return messages.filter(({ iMessageId }) => {
      const id = readInteger(iMessageId)
      if (!id || this.receivedIds.has(id)) return false
      this.receivedIds.add(id)
      return true
    })
  }
  private shouldVibrate(): boolean {
    return this.shouldAnnounce() && this.isVibrationOn() && !device.isInBackground
  }
}
