import { readInteger, readList } from '@/global/request/values'
import { ifRefused, type Reply } from '@/global/request/reply'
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
    const { isAlwaysAsked, isSentAtStart, set } = this.kind.status
    if (isAlwaysAsked) {
      repeat(30_000, this.updateStatus)
      void this.updateStatus()
    }
    if (isSentAtStart) void this.requestStatus(set.api, set.data(this.status))
  }

  /** Requests new messages, if these are announced now. Returns false on failure. */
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
    const reply = await this.postMessage(data, sent)
    if (reply === 'lost') return this.checkDelivery(sent)
    if (reply === 'refused') {
      sent.after = undefined
      sent.status = 'error'
      return
    }
    if (!reply.iMessageId) {
      // The site has accepted the message but doesn't return it, so it's loaded with the conversation.
      await this.loadNewMessages(sent.partner)
      return this.outbox.remove(sent)
    }
    // The conversation was loaded before this response came. An earlier message with the same text was then taken for the
    // new one, and removed from the outbox in its place. So the app checks whether the earlier one has arrived, too.
    const hasConfirmedOther = this.outbox.confirmedIds.has(readInteger(reply.iMessageId))
    if (hasConfirmedOther && this.outbox.has(sent)) return this.checkDelivery(sent)
    const iTimestamp = Date.now() / 1000
    const message = { iReceiverId: sent.partner, iTimestamp, iSenderId: user_id, sMessage, ...reply }
    this.outbox.removeConfirmed(sent, message)
    this.receive([message])
  }

  /** Returns the site's response, or "lost" if there is none. The site may have the message all the same. */
  private async postMessage(data: object, sent: Outgoing): Promise<Reply | 'refused' | 'lost'> {
    let failure: 'refused' | 'lost' = 'lost'
    const onRefused = ifRefused(refusal => {
      failure = 'refused'
      throw refusal
    })
    const end = new AbortController()
    // Once the message was found in the conversation, the response isn't needed any more.
    void until(() => !this.outbox.has(sent)).then(() => end.abort())
    const request = () => this.post('chat/sendmessage', data, { signal: end.signal }).catch(onRefused)
    const reply = await this.request('chat/sendmessage', data, { request, quiet: true })
    return reply ?? failure
  }
}
