import { readInteger, readList } from '@/global/request/values'
import { $http2 } from '@/global/request/http2'
import { ifRefused } from '@/global/request/reply'
import { repeat } from '@/global/visit/repeat'
import { $coreSettings } from '@/global/session/core-settings'
import { $viewer } from '@/global/session/viewer'
import { escapeHTML } from '@/global/text/markup'
import { ChatClient } from './chat-client'
import type { Outgoing } from './outgoing'
import { until } from './until'

/** A chat whose server is asked every few seconds for what is new. */
export class PingClient extends ChatClient {
  private lastTimestamp: unknown = null
  private pings = 0

  override start(): void {
    repeat(5000, this.ping)
    const { isAlwaysAsked, isSentAtStart, set } = this.kind.status
    if (isAlwaysAsked) {
      repeat(30_000, this.updateStatus)
      void this.updateStatus()
    }
    if (isSentAtStart) void this.askStatus(set.api, set.data(this.status))
  }

  /** Answers false if it has failed. */
  async ping(): Promise<boolean> {
    if ($coreSettings.get('chat_module') !== this.kind.name || !this.isHeard()) return true
    const reply = await this.poll('chat/ping', {
      iGetNewMessages: 1,
      iLastTimeStamp: this.lastTimestamp,
      user_id: $viewer.get('iUserId'),
    })
    if (!reply) return false
    this.lastTimestamp = reply.iLastTimeStamp ?? this.lastTimestamp
    this.receive(readList(reply.aNewMessages))
    // What the member has answered elsewhere is read. No ping tells that.
    if (this.pings++ % 6 === 0) void this.lookAt(this.unreadIds)
    return true
  }

  protected override async deliver(sent: Outgoing): Promise<void> {
    const user_id = $viewer.get('iUserId')
    const sMessage = escapeHTML(sent.text)
    const data = { sMessage, iItemId: sent.partner, sItemType: this.kind.name, user_id }
    const end = new AbortController()
    // Once the conversation has it, nobody needs the answer.
    void until(() => !this.outbox.has(sent)).then(() => end.abort())
    const refuse = ifRefused(refusal => {
      // It's sure not to be there.
      Object.assign(sent, { after: undefined, status: 'error' })
      throw refusal
    })
    const settings = { at: this.kind.at, signal: end.signal }
    const via = () => $http2.post('chat/sendmessage', data, settings).catch(refuse)
    const reply = await this.ask('chat/sendmessage', data, { via, quiet: true })
    if (sent.status === 'error') return
    if (!reply) return this.giveUp(sent)
    if (!reply.iMessageId) {
      // The site has taken it, but only the conversation says what it has made of it.
      await this.look(sent.partner)
      return this.outbox.drop(sent)
    }
    // Its conversation has come before this answer, and what says the same and was written before was taken for it.
    if (this.outbox.has(sent) && this.outbox.taken.has(readInteger(reply.iMessageId))) return this.giveUp(sent)
    const now = Date.now() / 1000
    const message = { iReceiverId: sent.partner, iTimestamp: now, iSenderId: user_id, sMessage, ...reply }
    this.outbox.arrive(sent, message)
    this.receive([message])
  }
}
