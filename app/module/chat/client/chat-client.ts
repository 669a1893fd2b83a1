import { markRaw, onScopeDispose } from 'vue'
import { Controller } from '@/global/base/controller'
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
import { $http } from '@/global/request/http'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { $viewer } from '@/global/session/viewer'
import type { ChatPartner } from '../list/partner'
import type { ChatKind } from './kinds'

/** A text that got no answer. The site may have it all the same: behind the message that was the last one by then. */
export interface Lost {
  text: string
  after: number
  /** Back in the box, to be sent once more. */
  isInBox?: boolean
}

/** Runs it again and again, as long as what asks for it is open. */
export const repeat = (period: number, run: () => unknown): void =>
  whileOpen(() => {
    const timer = setInterval(run, period)
    return () => clearInterval(timer)
  })

/**
 * A chat as the member's device sees it, for the length of a session: who has written, whose conversation is open, what
 * may be heard of it. How messages come is up to its kind.
 */
export class ChatClient extends Controller {
  /** Who has written and wasn't read, the last one last. */
  unreadIds: number[] = []
  isMuted = true
  /** How the member appears to others. */
  status: string
  /** The site has been asked for it, whatever came of that. */
  isStatusAsked = false
  /** What is being written, by the partners' ids. */
  readonly drafts: Record<string, string> = {}
  /** Texts that got no answer, by the partners' ids. */
  readonly lost: Record<string, Lost[]> = {}
  /** Those that the list has shown, by their ids. */
  readonly partners = new Map<string, ChatPartner>()
  /** Messages that have come, in their order. One's own say in `sentTo` whom they're for, where the server doesn't. */
  readonly arrived = markRaw(createEvent<Record<string, any>[]>())

  private current?: { id: Id }
  /** How often the member has changed the status. */
  private changes = 0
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

  /** For the conversation that opens; it ends by itself, unless another one has taken its place by then. */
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
  /** What couldn't be sent stands in the box again, before what has been typed since. */
  returnText(partner: unknown, text: string): void {
    this.setDraft(partner, [text, this.drafts[String(partner)]].filter(Boolean).join('\n'))
  }

  /** What the site has after all leaves the box. */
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

  /** On its own screens, or wherever the member wants to hear of it. */
  isHeard(): boolean {
    return !this.isMuted || this.getPath().length > 0
  }

  /** What follows the chat's name in the open screen's address, and the name: nothing elsewhere. */
  private getPath(): string[] {
    const path = router.currentRoute.value.path.split('/').slice(2)
    return path[0] === this.kind.name ? path : []
  }

  /** What the badge counts, and nothing while it's hidden. */
  getBadge(): number | undefined {
    const isInConversation = this.kind.hasScreens && this.getPath().length > 1
    return this.isMuted || isInConversation ? undefined : this.unreadIds.length
  }
  /** Opens the conversation with whoever wrote last, or the list of all when nothing is new. */
  goToChat(): void {
    $menu.close()
    goToPage(toAddress(this.kind.name, ...this.unreadIds.slice(-1)))
  }

  /** Answers which of them are new. What the member has read in a conversation is no news afterwards. */
  noteSeen(messages: Record<string, any>[]): Record<string, any>[] {
    return messages.filter(({ iMessageId }) => {
      const id = readText(iMessageId)
      return !isSet(id) || (!this.seen.has(id) && this.seen.add(id))
    })
  }

  /** Takes in what the server brings, be it once or twice. */
  protected receive(messages: Record<string, any>[]): void {
    const fresh = this.noteSeen(messages)
    const others = fresh.filter(({ iSenderId }) => whole(iSenderId) && !isSameId(iSenderId, $viewer.get('iUserId')))
    for (const { iSenderId } of others) this.setUnread(iSenderId)
    this.arrived.emit(fresh)
    if (others.length && this.isHeard() && this.getVibrateStatus() === 'on' && !device.isInBackground)
      $modal.vibrate(100)
  }

  /** For what the member does. It ends with the session, and not with the screen. */
  ask(api: string, data?: object, options: SendOptions = {}): Promise<Reply | undefined> {
    const via = () => $http.post(api, data, { ...options, at: this.kind.at })
    return this.send(api, data, { via, busy: false, ...options })
  }
  /** For what the app asks by itself: one after another, and without a word. */
  poll(api: string, data?: object): Promise<Reply | undefined> {
    return this.ask(api, data, { busy: api, isPoll: true, quiet: true })
  }
  /** The source of a list. */
  load(api: string): Required<ListSettings<any>>['load'] {
    return (query, settings) => $http.post(api, query, { ...settings, at: this.kind.at, isPoll: true })
  }

  async updateStatus(): Promise<void> {
    const { api, data } = this.kind.status.get
    const { changes } = this
    // Not dropped while another one is under way: this one's end says that it's known.
    const reply = await this.ask(api, data?.(), { isPoll: true, quiet: true })
    if (changes === this.changes) this.takeStatus(reply)
    this.isStatusAsked = true
  }
  async changeStatus(status: string): Promise<void> {
    const { api, data } = this.kind.status.set
    const reply = await this.ask(api, { ...data(status), ...this.getIdentity() }, { busy: 'isProcessingChangeStatus' })
    if (!reply) return
    this.changes++
    this.takeStatus({ [this.kind.status.field]: status, ...reply })
  }
  protected takeStatus(reply?: Record<string, any>): void {
    this.status = readText(reply?.[this.kind.status.field]) || this.status
  }
  /** Who the member is to the chat server, where the session doesn't say it. */
  protected getIdentity(): object {
    return {}
  }
}
