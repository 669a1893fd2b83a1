import { markRaw, watch } from 'vue'
import type { Query } from '@/global/base/list/paging'
import { type Id, isSameId, isSet, readRows, readText, whole } from '@/global/request/values'
import { type Draft, findDraft } from '@/global/visit/draft'
import { device } from '@/global/device/state'
import { $modal } from '@/global/dialog/modal'
import { createEvent } from '@/global/events'
import { t, withLabel } from '@/global/language/language'
import { isAway } from '@/global/device/pace'
import { $viewer } from '@/global/session/viewer'
import { plainText } from '@/global/text/markup'
import { MANY_PAGES, readBack } from '@/global/ui/thread/read-back'
import type { ChatPartner } from '../list/partner'
import type { ChatKind } from './chat-kinds'
import { ChatState } from './chat-state'
import { Outbox } from './outbox'
import type { Outgoing } from './outgoing'
import { until } from './until'

/** What is sent waits so long for the network, in milliseconds. */
export const LONGEST_WAIT = 15_000

/** So many conversations are looked at after the connection was lost. */
const MOST_MISSED = 5

/** What the member writes in a chat during one session, and what comes. How it travels is up to the subclasses. */
export abstract class ChatClient extends ChatState {
  /** What the member has written and the chat's server may not have yet. */
  readonly outbox: Outbox
  /** All that the list has shown, by their ids. */
  readonly partners = new Map<string, ChatPartner>()
  /** Goes up when messages may have come that `arrived` doesn't tell. */
  breaks = 0
  /** New messages, in their order. `sentTo` says for whom the member's own are, where the server doesn't. */
  readonly arrived = markRaw(createEvent<Record<string, any>[]>())

  private readonly seen = markRaw(new Set<string>())

  constructor(kind: ChatKind) {
    super(kind)
    const { transmit, look, tellFailed, toTyped } = this
    this.outbox = markRaw(new Outbox(`${kind.name} outbox`, { transmit, look, failed: tellFailed, toTyped }))
    watch(isAway, isAway => void (isAway || this.outbox.resume()))
  }

  /** Begins to follow what comes. */
  start(): void {}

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
    const { held } = this.findDraft(sent.partner)
    if (isBack) held.text = [sent.text, held.text].filter(Boolean).join('\n')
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
  protected write(partner: Id, written: Pick<Outgoing, 'text' | 'sticker' | 'pictures' | 'files'>): void {
    const key = String(partner)
    const name = plainText(this.partners.get(key)?.getTitle())
    this.outbox.add({ partner, name, after: this.ends.get(key), ...written })
  }
  sendText(partner: Id, text: string): void {
    this.write(partner, { text })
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
}
