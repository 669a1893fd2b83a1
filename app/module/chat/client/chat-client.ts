import { markRaw, onScopeDispose } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import type { ListSettings } from '@/global/base/list/list-settings'
import { type Id, isSameId, isSet, readText, whole } from '@/global/base/item/values'
import { whileOpen } from '@/global/base/while-open'
import { device } from '@/global/device/state'
import { storage } from '@/global/device/storage'
import { $modal } from '@/global/dialog/modal'
import { createEvent } from '@/global/events'
import { toAddress } from '@/global/navigation/address'
import { $menu } from '@/global/navigation/menu'
import { goToPage } from '@/global/navigation/navigation'
import { router } from '@/global/navigation/router'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { $viewer } from '@/global/session/viewer'
import type { ChatPartner } from '../list/partner'
import type { ChatKind } from './chat-kinds'

/** A text whose request got no answer. It may have arrived all the same: then its message has an id behind `after`. */
export interface Lost {
  text: string
  after: number
  /** Back in the box, to be sent once more. */
  isInBox?: boolean
}

/** Runs it every so many milliseconds, for as long as the screen or session that this is called in is open. */
export const repeat = (period: number, run: () => unknown): void =>
  whileOpen(() => {
    const timer = setInterval(run, period)
    return () => clearInterval(timer)
  })

/**
 * What the app knows of a chat during one session: who has written, whose conversation is open, whether new messages
 * are announced. How messages arrive is up to the subclasses.
 */
export class ChatClient extends BaseController {
  /** The partners whose messages are unread. Whoever wrote last is the last one. */
  unreadIds: number[] = []
  isMuted = true
  /** How the member appears to others. */
  status: string
  /** The request for `status` is over, whether it brought one or not. */
  isStatusAsked = false
  /** What is being written, by the partners' ids. */
  readonly drafts: Record<string, string> = {}
  /** Texts that got no answer, by the partners' ids. */
  readonly lost: Record<string, Lost[]> = {}
  /** All that the list has shown, by their ids. */
  readonly partners = new Map<string, ChatPartner>()
  /** New messages, in their order. `sentTo` says for whom the member's own are, where the server doesn't. */
  readonly arrived = markRaw(createEvent<Record<string, any>[]>())

  private current?: { id: Id }
  private statusChanges = 0
  private readonly seen = markRaw(new Set<string>())
  private readonly unreadKey: string
  private readonly vibrateKey: string

  constructor(readonly kind: ChatKind) {
    super()
    this.unreadKey = kind.name + 'UnreadIds'
    this.vibrateKey = kind.name + 'VibrateStatus'
    this.status = kind.status.first
    storage.remove(this.unreadKey)
    onScopeDispose(() => storage.remove(this.unreadKey))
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

  /** For a conversation that opens. When its screen closes, this ends by itself. */
  setCurrent(id: Id): void {
    const current = (this.current = markRaw({ id }))
    this.removeUnread(id)
    onScopeDispose(() => {
      if (this.current === current) this.current = undefined
    })
  }
  getCurrent(): Id {
    return this.current?.id
  }
  isCurrent(id: unknown): boolean {
    return !!this.current && isSameId(this.current.id, id)
  }

  setDraft(partner: unknown, text: string): void {
    this.drafts[String(partner)] = text
  }
  /** Puts a text that couldn't be sent back into the box, before what has been typed since. */
  returnText(partner: unknown, text: string): void {
    this.setDraft(partner, [text, this.drafts[String(partner)]].filter(Boolean).join('\n'))
  }

  /** Takes a text out of the box that has arrived after all. */
  takeText(partner: unknown, text: string): void {
    const lines = `\n${this.drafts[String(partner)] ?? ''}\n`
    this.setDraft(partner, lines.replace(`\n${text}\n`, '\n').slice(1, -1))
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

  /** Takes over messages from the server, which may send one twice. */
  protected receive(messages: Record<string, any>[]): void {
    const fresh = this.noteSeen(messages)
    const others = fresh.filter(({ iSenderId }) => whole(iSenderId) && !isSameId(iSenderId, $viewer.get('iUserId')))
    for (const { iSenderId } of others) this.setUnread(iSenderId)
    this.arrived.emit(fresh)
    if (others.length && this.isHeard() && this.getVibrateStatus() === 'on' && !device.isInBackground)
      $modal.vibrate(100)
  }

  /** For requests that the member makes. They go on when the screen closes, and end with the session. */
  ask(api: string, data?: object, options: SendOptions = {}): Promise<Reply | undefined> {
    const via = () => $http2.post(api, data, { ...options, at: this.kind.at })
    return this.send(api, data, { via, busy: false, ...options })
  }
  /** For requests that the app makes by itself: the same one only once at a time, and failures aren't shown. */
  poll(api: string, data?: object): Promise<Reply | undefined> {
    return this.ask(api, data, { busy: api, isPoll: true, quiet: true })
  }
  /** Loads the rows of a list. */
  load(api: string): Required<ListSettings<any>>['load'] {
    return (query, settings) => $http2.post(api, query, { ...settings, at: this.kind.at, isPoll: true })
  }

  async updateStatus(): Promise<void> {
    const { api, data } = this.kind.status.get
    const { statusChanges } = this
    // Not a `poll`, which is dropped while another is under way: then `isStatusAsked` would never be set.
    const reply = await this.ask(api, data?.(), { isPoll: true, quiet: true })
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
  protected getIdentity(): object {
    return {}
  }
}
