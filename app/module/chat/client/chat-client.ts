import { markRaw, onScopeDispose, watch } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import type { ListSettings } from '@/global/base/list/list-settings'
import type { Query } from '@/global/base/list/paging'
import { type Id, isSameId, isSet, readRows, readText, whole } from '@/global/request/values'
import { type Draft, findDraft } from '@/global/visit/draft'
import { whileOpen } from '@/global/visit/while-open'
import { device } from '@/global/device/state'
import { storage } from '@/global/device/storage'
import { $modal } from '@/global/dialog/modal'
import { createEvent } from '@/global/events'
import { t, withLabel } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { $menu } from '@/global/navigation/menu'
import { goToPage } from '@/global/navigation/navigation'
import { router } from '@/global/navigation/router'
import { $http2 } from '@/global/request/http2'
import { isAway } from '@/global/device/pace'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { $viewer } from '@/global/session/viewer'
import { plainText } from '@/global/text/markup'
import { MANY_PAGES, readBack } from '@/global/ui/thread/read-back'
import type { ChatPartner } from '../list/partner'
import type { ChatKind } from './chat-kinds'
import { Outbox } from './outbox'
import type { Outgoing } from './outgoing'
import { until } from './until'

/** What is sent waits so long for the network, in milliseconds. */
export const LONGEST_WAIT = 15_000

/** So many conversations are looked at after the connection was lost. */
const MOST_MISSED = 5

/**
 * What the app knows of a chat during one session: who has written, whose conversation is open, whether new messages
 * are announced. How messages arrive is up to the subclasses.
 */
export abstract class ChatClient extends BaseController {
  /** The partners whose messages are unread. Whoever wrote last is the last one. */
  unreadIds: number[] = []
  isMuted = true
  /** How the member appears to others. */
  status: string
  /** The request for `status` is over, whether it brought one or not. */
  isStatusAsked = false
  /** What the member has written and the chat's server may not have yet. */
  readonly outbox: Outbox
  /** All that the list has shown, by their ids. */
  readonly partners = new Map<string, ChatPartner>()
  /** Goes up when messages may have come that `arrived` doesn't tell. */
  breaks = 0
  /** New messages, in their order. `sentTo` says for whom the member's own are, where the server doesn't. */
  readonly arrived = markRaw(createEvent<Record<string, any>[]>())

  private current?: { id: Id }
  private statusChanges = 0
  private readonly seen = markRaw(new Set<string>())
  /** The newest message with each partner. Whoever the member has talked to last is the last one. */
  private readonly ends = markRaw(new Map<string, number>())
  /** The last message of each partner that the member has read. The server may tell it as news in the next run. */
  private readonly read: Record<string, number>
  private readonly readKey: string
  private readonly unreadKey: string
  private readonly vibrateKey: string

  constructor(readonly kind: ChatKind) {
    super()
    this.unreadKey = kind.name + 'UnreadIds'
    this.vibrateKey = kind.name + 'VibrateStatus'
    this.status = kind.status.first
    storage.remove(this.unreadKey)
    this.readKey = kind.name + 'Read'
    this.read = storage.getRecord(this.readKey) ?? {}
    const { transmit, look, tellFailed, toTyped } = this
    this.outbox = markRaw(new Outbox(`${kind.name} outbox`, { transmit, look, failed: tellFailed, toTyped }))
    onScopeDispose(() => [this.unreadKey, this.readKey].forEach(storage.remove))
    watch(isAway, isAway => void (isAway || this.outbox.resume()))
  }

  /** Begins to follow what comes. */
  start(): void {}

  setUnread(id: unknown): void {
    const partner = whole(id)
    if (this.isCurrent(partner)) return
    if (!this.isUnread(partner)) this.unreadIds.push(partner)
    storage.setRecord(this.unreadKey, this.unreadIds)
  }
  removeUnread(id: unknown): void {
    this.unreadIds = this.unreadIds.filter(other => other !== whole(id))
    storage.setRecord(this.unreadKey, this.unreadIds)
  }
  isUnread(id: unknown): boolean {
    return this.unreadIds.includes(whole(id))
  }

  /** For a conversation: it's the one that is being read while its screen is open. */
  setCurrent(id: Id): void {
    const key = String(id)
    whileOpen(() => {
      const wasUnread = this.isUnread(id)
      const current = (this.current = markRaw({ id }))
      this.removeUnread(id)
      return () => {
        if (this.current === current) this.current = undefined
        // The messages were still on their way when the member left.
        if (wasUnread && (this.read[key] ?? 0) < (this.ends.get(key) ?? 0)) this.setUnread(id)
      }
    })
  }
  getCurrent(): Id {
    return this.current?.id
  }
  isCurrent(id: unknown): boolean {
    return !!this.current && isSameId(this.current.id, id)
  }

  /** What is being written to a partner. */
  findDraft(partner: Id): Draft {
    return findDraft(`${this.kind.name} ${partner}`)
  }
  async retry(sent: Outgoing): Promise<void> {
    this.outbox.retry(sent)
  }
  /** Takes back what wasn't delivered. A text goes into the box, before what has been typed since. */
  async takeBack(sent: Outgoing): Promise<void> {
    if (!sent.text) return this.outbox.drop(sent)
    const isBack = await this.outbox.recall(sent)
    if (isBack === undefined && !this.closed) void $modal.toast(t('Can not load data from server'))
    if (isBack) this.findDraft(sent.partner).putBack(sent.text)
  }

  /** Sends it to the chat's server. Answers whether it may have arrived, although nothing says so. */
  protected abstract transmit(sent: Outgoing): Promise<boolean>

  /** For `transmit`: from now on it may arrive, and what is older can't be it. */
  protected leave(sent: Outgoing): void {
    sent.after = this.ends.get(String(sent.partner)) ?? sent.after
    sent.others = undefined
    sent.time = Date.now()
  }

  protected toTyped(markup: string): string {
    return markup
  }

  /** Once for each partner: from then on the list of partners shows it. */
  private tellFailed(failed: Outgoing[]): void {
    if (this.closed || device.isInBackground) return
    const isKnown = ({ partner }: Outgoing) =>
      this.isCurrent(partner) || this.outbox.to(partner).some(({ isTold }) => isTold)
    const news = failed.filter(sent => !isKnown(sent))
    for (const sent of failed) sent.isTold = true
    const names = [...new Set(news.map(({ name }) => name).filter(Boolean))].join(', ')
    const text = 'Message was not delivered'
    if (news.length) void $modal.toast(names ? withLabel(text, names) : t(text))
  }

  /** All that was said in a conversation behind this message, and some of what was said before. */
  private async readSince(partner: Id, after: number): Promise<Record<string, any>[] | undefined> {
    const { api, getRows, past } = this.kind.thread
    const read = async (api: string, query: Query) => {
      if (this.closed) return
      const reply = await this.load(api)(query, {})
      return readRows(getRows ? getRows(reply ?? {}) : reply)
    }
    const query = this.getThreadQuery(partner)
    const readBefore = async ({ iMessageId }: Record<string, any>) => {
      if (!past) return read(api, { ...query, iMaxId: iMessageId })
      const rows = await read(past.api, past.data(partner, this.getIdentity()))
      return rows?.filter(row => whole(row.iMessageId) < whole(iMessageId))
    }
    try {
      const rows = await read(api, query)
      return rows && (await readBack(rows, readBefore, row => whole(row.iMessageId) <= after, past ? 2 : MANY_PAGES))
    } catch (error) {
      // Without one of its pages, nobody can say what is missing there.
      console.warn(api, error)
    }
  }

  /** Looks in the conversation whether it has arrived. */
  private async look(sent: Outgoing): Promise<boolean> {
    const { partner, after = Infinity } = sent
    await until(() => !isAway(), LONGEST_WAIT)
    if (isAway()) return false
    const rows = await this.readSince(partner, after)
    if (!rows || this.closed) return false
    this.noteEnd(partner, rows)
    sent.after ??= this.ends.get(String(partner))
    this.show(partner, this.outbox.confirm(partner, this.getOwn(rows)))
    return true
  }

  /** Finds out who has written meanwhile, among those with whom the member has talked last. */
  protected async readMissed(): Promise<void> {
    for (const [partner, end] of [...this.ends].slice(-MOST_MISSED)) {
      // The open conversation reads by itself.
      const rows = !this.isCurrent(partner) && (await this.readSince(partner, end))
      if (rows && !this.closed) this.receive(rows.filter(({ iMessageId }) => whole(iMessageId) > end))
    }
  }

  /** For an answer that is the message itself. */
  protected takeAnswer(sent: Outgoing, message: Record<string, any>): void {
    this.outbox.arrive(sent, message)
    this.noteEnd(sent.partner, [message])
    this.show(sent.partner, [message])
  }

  private show(sentTo: Id, messages: Record<string, any>[]): void {
    this.noteSeen(messages)
    this.arrived.emit(messages.map(message => ({ ...message, sentTo })))
  }

  getThreadQuery(partner: Id): Query {
    return this.kind.thread.data(partner, this.getIdentity())
  }

  /** To be told of all messages that are shown. */
  noteRead(partner: Id, rows: Record<string, any>[]): void {
    this.noteSeen(rows)
    this.markRead(partner, rows)
    this.noteEnd(partner, rows)
    this.outbox.confirm(partner, this.getOwn(rows))
  }
  private markRead(partner: Id, rows: Record<string, any>[]): void {
    const key = String(partner)
    this.read[key] = Math.max(this.read[key] ?? 0, ...rows.map(({ iMessageId }) => whole(iMessageId)))
    storage.setRecord(this.readKey, this.read)
  }
  private noteEnd(partner: Id, rows: Record<string, any>[]): void {
    const key = String(partner)
    const end = Math.max(this.ends.get(key) ?? 0, ...rows.map(({ iMessageId }) => whole(iMessageId)))
    this.ends.delete(key)
    this.ends.set(key, end)
  }

  protected write(partner: Id, written: Pick<Outgoing, 'text' | 'sticker' | 'pictures' | 'files'>): void {
    const key = String(partner)
    const name = plainText(this.partners.get(key)?.getTitle())
    this.outbox.add({ partner, name, after: this.ends.get(key), ...written })
  }
  sendText(partner: Id, text: string): void {
    this.write(partner, { text })
  }

  setMuteNotification(isMuted: boolean): void {
    this.isMuted = isMuted
  }
  setVibrateStatus(status: string): void {
    storage.set(this.vibrateKey, status || 'on')
  }
  getVibrateStatus(): string {
    return storage.get(this.vibrateKey) ?? 'on'
  }

  /** Whether new messages are announced: always on the chat's own screens, elsewhere unless they're muted. */
  isHeard(): boolean {
    return !this.isMuted || this.getPath().length > 0
  }

  /** The open screen's address from the chat's name on. Empty if the screen isn't the chat's. */
  private getPath(): string[] {
    const path = router.currentRoute.value.path.split('/').slice(2)
    return path[0] === this.kind.name ? path : []
  }

  /** The number on the badge. Undefined hides it. */
  getBadge(): number | undefined {
    const isInConversation = this.kind.hasScreens && this.getPath().length > 1
    return this.isMuted || isInConversation ? undefined : this.unreadIds.length
  }
  /** Opens the conversation with whoever wrote last, or the list of all when nothing is new. */
  goToChat(): void {
    $menu.close()
    goToPage(toAddress(this.kind.name, ...this.unreadIds.slice(-1)))
  }

  /** Answers which of these messages haven't come before, be it as news or in a conversation. */
  noteSeen(messages: Record<string, any>[]): Record<string, any>[] {
    return messages.filter(({ iMessageId }) => {
      const id = readText(iMessageId)
      return !isSet(id) || (!this.seen.has(id) && this.seen.add(id))
    })
  }

  private getOwn(rows: Record<string, any>[]): Record<string, any>[] {
    return rows.filter(({ iSenderId }) => isSameId(iSenderId, $viewer.get('iUserId')))
  }
  /** With whom the member talks there, if the server says so. */
  getPartner({ iSenderId, iReceiverId, sentTo }: Record<string, any>): Id {
    return isSameId(iSenderId, $viewer.get('iUserId')) ? (sentTo ?? iReceiverId) : iSenderId
  }

  /** Finds out who was answered on the website or on another phone: they have been read there. */
  protected async dropAnswered(): Promise<void> {
    for (const partner of this.unreadIds.slice(-MOST_MISSED)) {
      const own = this.getOwn((await this.readSince(partner, Infinity))?.slice(-1) ?? [])
      const isNewest = own.some(({ iMessageId }) => whole(iMessageId) > (this.ends.get(String(partner)) ?? 0))
      if (isNewest && !this.closed) this.noteAnswer(partner, own)
    }
  }
  private noteAnswer(partner: Id, messages: Record<string, any>[]): void {
    this.markRead(partner, messages)
    this.removeUnread(partner)
  }

  /** Takes over messages from the server, which may send one twice. */
  protected receive(messages: Record<string, any>[]): void {
    const fresh = this.noteSeen(messages)
    let hasNews = false
    for (const message of fresh) {
      const partner = this.getPartner(message)
      if (!isSet(partner)) continue
      this.noteEnd(partner, [message])
      const id = whole(message.iMessageId)
      if (this.getOwn([message]).length) {
        this.outbox.confirm(partner, [message], true)
        this.noteAnswer(partner, [message])
      } else if (!id || id > (this.read[String(partner)] ?? 0)) {
        this.setUnread(partner)
        hasNews = true
      }
      if (this.isCurrent(partner)) this.markRead(partner, [message])
    }
    this.arrived.emit(fresh)
    if (hasNews && this.isHeard() && this.getVibrateStatus() === 'on' && !device.isInBackground) $modal.vibrate(100)
  }

  /** For requests that the member makes. They go on when the screen closes, and end with the session. */
  async ask(api: string, data?: object, options: SendOptions = {}): Promise<Reply | undefined> {
    // Also if the same member has signed in again: what is left of this session is in the next one.
    if (this.closed) return
    const via = () => $http2.post(api, data, { ...options, at: this.kind.at })
    return this.send(api, data, { via, busy: false, ...options })
  }
  /** For requests that the app makes by itself: failures aren't shown. */
  poll(api: string, data?: object): Promise<Reply | undefined> {
    return this.ask(api, data, { kind: 'poll', quiet: true })
  }
  /** Loads the rows of a list. */
  load(api: string): Required<ListSettings<any>>['load'] {
    return (query, settings) => $http2.post(api, query, { ...settings, at: this.kind.at, kind: 'poll' })
  }

  async updateStatus(): Promise<void> {
    const { api, data } = this.kind.status.get
    const { statusChanges } = this
    const reply = await this.poll(api, data?.())
    if (statusChanges === this.statusChanges) this.takeStatus(reply)
    this.isStatusAsked = true
  }
  async changeStatus(status: string): Promise<void> {
    const { api, data } = this.kind.status.set
    const reply = await this.ask(api, { ...data(status), ...this.getIdentity() }, { busy: 'isProcessingChangeStatus' })
    if (!reply) return
    this.statusChanges++
    this.takeStatus({ [this.kind.status.replyField]: status, ...reply })
  }
  protected takeStatus(reply?: Record<string, any>): void {
    this.status = readText(reply?.[this.kind.status.replyField]) || this.status
  }
  /** What tells the chat server who the member is, if the session doesn't. */
  getIdentity(): object {
    return {}
  }
}
