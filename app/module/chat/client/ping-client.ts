import { readInteger, readList } from '@/global/request/values'
import { ifRefused } from '@/global/request/reply'
import { repeat } from '@/global/visit/repeat'
import { $coreSettings } from '@/global/session/core-settings'
import { $viewer } from '@/global/session/viewer'
import { escapeHTML } from '@/global/text/markup'
import { ChatClient } from './chat-client'
import type { Outgoing } from './outgoing'
import { until } from './until'

/** The client of `chat` and `cometchat`, which asks the site for new messages every five seconds. */
export class PingClient extends ChatClient {
  /** When the site answered the last ping, by its own clock. The next ping asks for the messages since then. */
  private lastTimestamp: unknown = null
  /** The number of successful pings. */
  private pings = 0

  override start(): void {
    repeat(5000, this.ping)
    const { isPolled, isResetAtStart, set } = this.kind.status
    if (isPolled) {
      repeat(30_000, this.updateStatus)
      void this.updateStatus()
    }
    if (isResetAtStart) void this.syncStatus(set.api, set.data(this.status))
  }

  /** Requests new messages, unless they are muted now. Returns false on failure. */
  async ping(): Promise<boolean> {
    // This may be the chat that the site had at the last start of the app, while its settings now name another one.
    const isSiteChat = $coreSettings.get('chat_module') === this.kind.name
    if (!isSiteChat || !this.shouldAnnounce()) return true
    const reply = await this.poll('chat/ping', {
      iGetNewMessages: 1,
      iLastTimeStamp: this.lastTimestamp,
      user_id: $viewer.get('iUserId'),
    })
    if (!reply) return false
    this.lastTimestamp = reply.iLastTimeStamp ?? this.lastTimestamp
    this.receive(readList(reply.aNewMessages))
    // If the member has answered on another device, they have read the conversation. Pings don't report such answers, so the
    // unread conversations are loaded at every sixth ping, that is every 30 seconds.
    if (this.pings % 6 === 0) void this.loadMissed(this.unreadIds)
    this.pings++
    return true
  }

  protected override async sendToServer(sent: Outgoing): Promise<void> {
    const user_id = $viewer.get('iUserId')
    const sMessage = escapeHTML(sent.text)
    const data = { sMessage, iItemId: sent.partner, sItemType: this.kind.name, user_id }
    const markFailed = ifRefused(refusal => {
      sent.state = 'failed'
      throw refusal
    })
    // An open conversation loads every 15 seconds. If it has the message before this response comes, the request is aborted.
    const end = new AbortController()
    void until(() => sent.state === 'delivered').then(() => end.abort())
    const request = () => this.post('chat/sendmessage', data, { signal: end.signal }).catch(markFailed)
    const reply = await this.request('chat/sendmessage', data, { request, quiet: true })
    const isRefused = sent.state === 'failed'
    if (isRefused) return
    // Some sites accept a message without returning it. Without any reply, the response was lost.
    const isAccepted = !!reply
    if (!reply?.iMessageId) return this.checkDelivery(sent, isAccepted)
    if (sent.state === 'sent') this.outbox.markDelivered(sent, readInteger(reply.iMessageId))
    const iTimestamp = Date.now() / 1000
    this.receive([{ iReceiverId: sent.partner, iTimestamp, iSenderId: user_id, sMessage, ...reply }])
  }
}
