import { markRaw } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import type { ListSettings } from '@/global/base/list/list-settings'
import { type Id, isSameId, readInteger, readText } from '@/global/request/values'
import { whileScreenOpen } from '@/global/visit/while-open'
import { storage } from '@/global/device/storage'
import { $viewer } from '@/global/session/viewer'
import { toAddress } from '@/global/navigation/address'
import { $menu } from '@/global/navigation/menu'
import { goToPage } from '@/global/navigation/navigation'
import { router } from '@/global/navigation/router'
import { $http2, type HttpSettings } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import type { ChatIdentity, ChatKind } from './chat-kinds'

const getNewestId = (messages: Record<string, any>[], known = 0): number =>
  Math.max(known, ...messages.map(({ iMessageId }) => readInteger(iMessageId)))

/** What the app knows of the messages with one partner. */
interface Conversation {
  /** The highest id of its messages, or 0 if there are none. Undefined until a message or a page has arrived. */
  newestId?: number
  /** The id of the last message that the member has read, or 0. */
  lastReadId: number
  /**
   * A page of the conversation has loaded. Until then, the app lacks the member's own messages in it, because the regular
   * requests for new messages leave them out.
   */
  isLoaded?: boolean
}

/**
 * What the app knows of a chat during one session: who has written, whose conversation is open, how the member appears
 * to others, and whether new messages are announced.
 */
export abstract class ChatState extends BaseController {
  /** The ids of the partners with unread messages, in the order in which they became unread. */
  unreadIds: number[] = []
  /** New messages are announced only while a screen of the chat is open. Each start of the app sets this. */
  isMuted = true
  /** How the member appears to others. */
  status: string
  /** The first request for `status` has ended, successfully or not. */
  isStatusSettled = false

  /** The partner whose conversation is open, and whether its messages have been on the screen. */
  private current?: { id: Id; isShown: boolean }
  /** How often the member has changed the status. If it grows during a request for the status, the response is outdated. */
  private statusChanges = 0
  /** The conversations by the partner's id. */
  private readonly conversations = markRaw(new Map<string, Conversation>())

  constructor(readonly kind: ChatKind) {
    super()
    this.status = kind.status.first
    // At each start, no messages count as unread until the server reports them.
    storage.remove(this.getStorageKey('UnreadIds'))
    const readIds = storage.getRecord<Record<string, number>>(this.getReadKey()) ?? {}
    for (const [partner, lastReadId] of Object.entries(readIds)) this.conversations.set(partner, { lastReadId })
  }

  private getStorageKey(name: string): string {
    return this.kind.name + name
  }
  /**
   * The storage key of each partner's `lastReadId`. The ids are stored, because after a restart of the app the server may report
   * old messages as new. They stay when the member signs out.
   */
  private getReadKey(): string {
    return this.getStorageKey(`Read${$viewer.get('iUserId')}`)
  }

  protected getConversation(partner: Id): Conversation {
    const key = String(partner)
    const conversation = this.conversations.get(key) ?? { lastReadId: 0 }
    this.conversations.set(key, conversation)
    return conversation
  }
  /** Returns the partners from whose conversation anything has loaded, by id. The one with the latest message comes last. */
  protected getPartnersByTime(): string[] {
    const known = [...this.conversations].filter(([, { newestId }]) => newestId !== undefined)
    return known.sort(([, a], [, b]) => a.newestId! - b.newestId!).map(([partner]) => partner)
  }

  /** Marks a partner's messages as unread, unless their conversation is open. */
  setUnread(partnerId: unknown): void {
    const partner = readInteger(partnerId)
    if (this.isCurrent(partner)) return
    if (!this.isUnread(partner)) this.unreadIds.push(partner)
    storage.setRecord(this.getStorageKey('UnreadIds'), this.unreadIds)
  }
  removeUnread(partnerId: unknown): void {
    this.unreadIds = this.unreadIds.filter(id => id !== readInteger(partnerId))
    storage.setRecord(this.getStorageKey('UnreadIds'), this.unreadIds)
  }
  isUnread(partnerId: unknown): boolean {
    return this.unreadIds.includes(readInteger(partnerId))
  }

  /** Makes this partner's conversation the current one until its screen closes. Meanwhile, it counts as read. */
  setCurrent(id: Id): void {
    whileScreenOpen(() => {
      const wasUnread = this.isUnread(id)
      const current = (this.current = markRaw({ id, isShown: false }))
      this.removeUnread(id)
      return () => {
        const isStillCurrent = this.current === current
        if (isStillCurrent) this.current = undefined
        // If the member has left before the new messages were loaded, these are unread again.
        const { newestId = 0, lastReadId } = this.getConversation(id)
        const hasNewMessages = newestId > lastReadId
        if (wasUnread && hasNewMessages && !current.isShown) this.setUnread(id)
      }
    })
  }
  getCurrent(): Id {
    return this.current?.id
  }
  isCurrent(id: unknown): boolean {
    return !!this.current && isSameId(this.current.id, id)
  }

  /** Marks messages as read, because the open conversation shows them. */
  markRead(partner: Id, messages: Record<string, any>[]): void {
    if (this.isCurrent(partner)) this.current!.isShown = true
    this.saveLastReadId(partner, messages)
  }
  protected saveLastReadId(partner: Id, rows: Record<string, any>[]): void {
    const conversation = this.getConversation(partner)
    conversation.lastReadId = getNewestId(rows, conversation.lastReadId)
    const readIds = [...this.conversations].map(([id, { lastReadId }]) => [id, lastReadId])
    storage.setRecord(this.getReadKey(), Object.fromEntries(readIds))
  }
  protected updateNewestId(partner: Id, rows: Record<string, any>[]): void {
    const conversation = this.getConversation(partner)
    conversation.newestId = getNewestId(rows, conversation.newestId)
  }

  setMuteNotification(isMuted: boolean): void {
    this.isMuted = isMuted
  }
  setVibration(isOn: boolean): void {
    storage.set(this.getStorageKey('VibrateStatus'), isOn ? 'on' : 'off')
  }
  isVibrationOn(): boolean {
    return storage.get(this.getStorageKey('VibrateStatus')) !== 'off'
  }

  /** Returns whether new messages are announced: always on the chat's own screens, elsewhere unless they're muted. */
  shouldAnnounce(): boolean {
    return !this.isMuted || this.getOpenChatPath().length > 0
  }

  /** Returns the parts of the open screen's address, from the chat's name on. Empty if the screen isn't the chat's. */
  private getOpenChatPath(): string[] {
    // The parts of "/app/chat/2" are "", "app", "chat" and "2".
    const [, , ...path] = router.currentRoute.value.path.split('/')
    return path[0] === this.kind.name ? path : []
  }

  /** The number on the badge. Undefined hides it. */
  getBadgeCount(): number | undefined {
    const isInConversation = this.kind.hasScreens && this.getOpenChatPath().length > 1
    return this.isMuted || isInConversation ? undefined : this.unreadIds.length
  }
  /** Opens the conversation that has become unread last, or the list of partners if all is read. */
  goToChat(): void {
    $menu.close()
    goToPage(toAddress(this.kind.name, ...this.unreadIds.slice(-1)))
  }

  /** Sends a request to the chat's server. It continues if the screen closes. */
  request(api: string, data?: object, options: SendOptions = {}): Promise<Reply | undefined> {
    const request = () => this.post(api, data, { kind: options.kind })
    return this.send(api, data, { request, busyField: false, ...options })
  }
  /** Makes a plain request at this chat's address. `request` adds what an action needs, such as an alert if it fails. */
  protected post(api: string, data?: object, settings?: HttpSettings): Promise<any> {
    return $http2.post(api, data, { ...settings, toUrl: this.kind.toUrl })
  }
  /** Sends a request that the member hasn't caused, so its failure isn't shown. */
  poll(api: string, data?: object): Promise<Reply | undefined> {
    return this.request(api, data, { kind: 'background' })
  }
  /** Returns a function that loads the rows of a list with this request. */
  createListRequest(api: string): Required<ListSettings<any>>['load'] {
    return (query, settings) => this.post(api, query, { ...settings, kind: 'background' })
  }

  /** Loads the member's `status` from the server. */
  async updateStatus(): Promise<void> {
    const { api, data } = this.kind.status.get
    await this.syncStatus(api, data?.())
    this.isStatusSettled = true
  }
  /** Sends a request that returns the member's status. The response is ignored if they have changed the status meanwhile. */
  protected async syncStatus(api: string, data?: object): Promise<void> {
    const changesBefore = this.statusChanges
    const reply = await this.poll(api, data)
    if (this.statusChanges === changesBefore) this.applyStatus(reply)
  }
  async changeStatus(status: string): Promise<void> {
    const { set, replyField } = this.kind.status
    const data = { ...set.data(status), ...this.getIdentity() }
    const reply = await this.request(set.api, data, { busyField: 'isProcessingChangeStatus' })
    if (!reply) return
    this.statusChanges++
    // The response of `vtchat` doesn't have the new status.
    this.applyStatus({ [replyField]: status, ...reply })
  }
  protected applyStatus(reply?: Record<string, any>): void {
    this.status = readText(reply?.[this.kind.status.replyField]) || this.status
  }
  /** Returns the fields that tell the chat's own server who the member is. */
  getIdentity(): ChatIdentity {
    return {}
  }
}
