import { markRaw, onScopeDispose } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import type { ListSettings } from '@/global/base/list/list-settings'
import { type Id, isSameId, readInteger, readText } from '@/global/request/values'
import { whileOpen } from '@/global/visit/while-open'
import { storage } from '@/global/device/storage'
import { $viewer } from '@/global/session/viewer'
import { toAddress } from '@/global/navigation/address'
import { $menu } from '@/global/navigation/menu'
import { goToPage } from '@/global/navigation/navigation'
import { router } from '@/global/navigation/router'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import type { ChatKind } from './chat-kinds'

const getNewest = (rows: Record<string, any>[], known = 0): number =>
  Math.max(known, ...rows.map(({ iMessageId }) => readInteger(iMessageId)))

/**
 * What the app knows of a chat during one session: who has written, whose conversation is open, how the member appears
 * to others, and whether new messages are announced.
 */
export abstract class ChatState extends BaseController {
  /** The partners whose messages are unread. Whoever wrote last is the last one. */
  unreadIds: number[] = []
  isMuted = true
  /** How the member appears to others. */
  status: string
  /** The request for `status` is over, whether it brought one or not. */
  isStatusAsked = false

  private current?: { id: Id; isShown: boolean }
  private statusChanges = 0
  /** The newest message with each partner. Whoever the member has talked to last is the last one. */
  protected readonly ends = markRaw(new Map<string, number>())
  /** The last message of each partner that the member has read. The server may tell it as news in the next run. */
  protected readonly read: Record<string, number>

  constructor(readonly kind: ChatKind) {
    super()
    this.status = kind.status.first
    storage.remove(this.getKey('UnreadIds'))
    this.read = storage.getRecord(this.getReadKey()) ?? {}
    onScopeDispose(() => [this.getKey('UnreadIds'), this.getReadKey()].forEach(storage.remove))
  }

  /** Where the device remembers it. */
  private getKey(name: string): string {
    return this.kind.name + name
  }
  /** For each member: a session that ends before its chat has begun leaves this behind. */
  private getReadKey(): string {
    return this.getKey(`Read${$viewer.get('iUserId')}`)
  }

  setUnread(id: unknown): void {
    const partner = readInteger(id)
    if (this.isCurrent(partner)) return
    if (!this.isUnread(partner)) this.unreadIds.push(partner)
    storage.setRecord(this.getKey('UnreadIds'), this.unreadIds)
  }
  removeUnread(id: unknown): void {
    this.unreadIds = this.unreadIds.filter(other => other !== readInteger(id))
    storage.setRecord(this.getKey('UnreadIds'), this.unreadIds)
  }
  isUnread(id: unknown): boolean {
    return this.unreadIds.includes(readInteger(id))
  }

  /** For a conversation: it's the one that is being read while its screen is open. */
  setCurrent(id: Id): void {
    const key = String(id)
    whileOpen(() => {
      const wasUnread = this.isUnread(id)
      const current = (this.current = markRaw({ id, isShown: false }))
      this.removeUnread(id)
      return () => {
        if (this.current === current) this.current = undefined
        // The messages were still on their way when the member left.
        const isNew = (this.read[key] ?? 0) < (this.ends.get(key) ?? 0)
        if (wasUnread && isNew && !current.isShown) this.setUnread(id)
      }
    })
  }
  getCurrent(): Id {
    return this.current?.id
  }
  isCurrent(id: unknown): boolean {
    return !!this.current && isSameId(this.current.id, id)
  }

  /** To be told what the member has read in a conversation. */
  noteRead(partner: Id, messages: Record<string, any>[]): void {
    if (this.isCurrent(partner)) this.current!.isShown = true
    this.markRead(partner, messages)
  }
  protected markRead(partner: Id, rows: Record<string, any>[]): void {
    // The next member would have it.
    if (this.closed) return
    const key = String(partner)
    this.read[key] = getNewest(rows, this.read[key])
    storage.setRecord(this.getReadKey(), this.read)
  }
  protected noteEnd(partner: Id, rows: Record<string, any>[]): void {
    const key = String(partner)
    const end = getNewest(rows, this.ends.get(key))
    this.ends.delete(key)
    this.ends.set(key, end)
  }

  setMuteNotification(isMuted: boolean): void {
    this.isMuted = isMuted
  }
  setVibrateStatus(status: string): void {
    storage.set(this.getKey('VibrateStatus'), status || 'on')
  }
  getVibrateStatus(): string {
    return storage.get(this.getKey('VibrateStatus')) ?? 'on'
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

  /** For requests that the member makes. They go on when the screen closes, and end with the session. */
  async ask(api: string, data?: object, options: SendOptions = {}): Promise<Reply | undefined> {
    // Also if the same member has signed in again: what is left of this session is in the next one.
    if (this.closed) return
    const via = () => $http2.post(api, data, { ...options, at: this.kind.at })
    return this.send(api, data, { via, busy: false, ...options })
  }
  /** For requests that the app makes by itself: failures aren't shown. */
  poll(api: string, data?: object): Promise<Reply | undefined> {
    return this.ask(api, data, { kind: 'poll' })
  }
  /** Loads the rows of a list. */
  load(api: string): Required<ListSettings<any>>['load'] {
    return (query, settings) => $http2.post(api, query, { ...settings, at: this.kind.at, kind: 'poll' })
  }

  async updateStatus(): Promise<void> {
    const { api, data } = this.kind.status.get
    await this.askStatus(api, data?.())
    this.isStatusAsked = true
  }
  protected async askStatus(api: string, data?: object): Promise<void> {
    const { statusChanges } = this
    const reply = await this.poll(api, data)
    if (statusChanges === this.statusChanges) this.takeStatus(reply)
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
