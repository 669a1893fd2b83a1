import { watch } from 'vue'
import { readList } from '@/global/request/values'
import { device } from '@/global/device/state'
import { $http2 } from '@/global/request/http2'
import { isAway } from '@/global/device/pace'
import { repeat } from '@/global/visit/repeat'
import { $coreSettings } from '@/global/session/core-settings'
import { $viewer } from '@/global/session/viewer'
import { escapeHTML } from '@/global/text/markup'
import { ChatClient, LONGEST_WAIT } from './chat-client'
import type { Outgoing } from './outgoing'
import { until } from './until'

/** A chat whose server is asked every few seconds for what is new. */
export class PingClient extends ChatClient {
  private lastTimestamp: unknown = null
  /** The member may have used the chat elsewhere since. */
  private wasAway = true

  override start(): void {
    repeat(5000, this.ping)
    watch(isAway, isAway => void (this.wasAway ||= isAway))
    void this.outbox.resume()
    const { isAlwaysAsked, isSentAtStart, set } = this.kind.status
    if (isAlwaysAsked) {
      repeat(30_000, this.updateStatus)
      void this.updateStatus()
    }
    if (isSentAtStart) void this.poll(set.api, set.data(this.status)).then(this.takeStatus)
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
    // Nothing says what the first answer begins with.
    if (this.lastTimestamp === null) this.breaks++
    this.lastTimestamp = reply.iLastTimeStamp ?? this.lastTimestamp
    this.receive(readList(reply.aNewMessages))
    if (this.wasAway) void this.dropAnswered()
    this.wasAway = false
    return true
  }

  protected override async transmit(sent: Outgoing): Promise<boolean> {
    const { partner, text } = sent
    const user_id = $viewer.get('iUserId')
    const sMessage = escapeHTML(text)
    const data = { sMessage, iItemId: partner, sItemType: this.kind.name, user_id }
    await until(() => device.isOnline, LONGEST_WAIT)
    if (!device.isOnline) return false
    const end = new AbortController()
    const settings = { at: this.kind.at, signal: end.signal }
    let isUnsure = false
    this.leave(sent)
    // Once the conversation has it, nobody needs the answer.
    void until(() => !this.outbox.has(sent)).then(() => end.abort())
    const reply = await this.ask('chat/sendmessage', data, {
      via: () => $http2.post('chat/sendmessage', data, settings),
      quiet: true,
      lost: () => void (isUnsure = true),
    })
    if (!reply && !isUnsure) sent.time = undefined
    if (!reply) return isUnsure
    this.takeAnswer(sent, { iTimestamp: Date.now() / 1000, iSenderId: user_id, sMessage, ...reply })
    // Read again, the conversation has what the answer lacks.
    if (!reply.iMessageId) this.breaks++
    return true
  }
}
