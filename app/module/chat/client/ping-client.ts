import { readList } from '@/global/base/item/values'
import { $coreSettings } from '@/global/session/core-settings'
import { $viewer } from '@/global/session/viewer'
import { ChatClient, repeat } from './chat-client'

/** A chat whose server is asked every few seconds for what is new. */
export class PingClient extends ChatClient {
  private lastTimestamp: unknown = null

  override start(): void {
    repeat(5000, this.ping)
    const { isAlwaysAsked, isSentAtStart, set } = this.kind.status
    if (isAlwaysAsked) {
      repeat(30_000, this.updateStatus)
      void this.updateStatus()
    }
    if (isSentAtStart) void this.poll(set.api, set.data(this.status)).then(this.takeStatus)
  }

  async ping(): Promise<void> {
    if ($coreSettings.get('chat_module') !== this.kind.name || !this.isHeard()) return
    const reply = await this.poll('chat/ping', {
      iGetNewMessages: 1,
      iLastTimeStamp: this.lastTimestamp,
      user_id: $viewer.get('iUserId'),
    })
    if (!reply) return
    this.lastTimestamp = reply.iLastTimeStamp ?? this.lastTimestamp
    this.receive(readList(reply.aNewMessages))
  }
}
