import { onScopeDispose } from 'vue'
import { readRows } from '@/global/base/list-page'
import { type Id, isSameId, whole } from '@/global/base/values'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { $viewer } from '@/global/session/viewer'
import { escapeHTML } from '@/global/text/markup'
import { Thread } from '@/global/ui/thread/thread'
import type { ChatClient } from '../client/chat-client'
import { ChatMessage } from './message'

/** What two members have said to one another. One's own text stands there at once, with what becomes of it. */
export class ChatMessageListCtrl extends Thread<ChatMessage> {
  /** Texts that stand here as not delivered. */
  private undelivered: string[] = []

  constructor(
    private readonly client: ChatClient,
    private readonly partnerId: Id,
  ) {
    const api = 'chat/getmessages'
    const about = { iItemId: partnerId, sItemType: client.kind.name, sAction: 'more', user_id: $viewer.get('iUserId') }
    super({
      itemModel: ChatMessage,
      page: { api, data: { iMessageAmount: 10, ...about } },
      list: { load: client.load(api), getRows: reply => this.takePage(reply) },
    })
    onScopeDispose(client.arrived.add(this.addNewMessage))
    // Their rows go with the screen.
    onScopeDispose(() => this.undelivered.length && client.returnText(partnerId, this.undelivered.join('\n')))
  }

  private takePage(reply: unknown): unknown {
    const rows = readRows(reply)
    // What was written before anything stood here comes behind it.
    const last = whole(rows?.at(-1)?.iMessageId)
    if (this.isFirstLoad) for (const message of this.items) if (message.place) message.place += last
    this.client.noteSeen(rows ?? [])
    return reply
  }

  private addNewMessage(messages: Record<string, any>[]): void {
    const ours = messages.filter(({ iSenderId, sentTo }) => isSameId(sentTo ?? iSenderId, this.partnerId))
    if (ours.length) this.addNews(ours)
  }

  async onSendMessage(text: string): Promise<void> {
    const user_id = $viewer.get('iUserId')
    const sMessage = escapeHTML(text)
    const message = this.addSendingMessage({ iSenderId: user_id, sMessage })
    const data = { sMessage, iItemId: this.partnerId, sItemType: this.client.kind.name, user_id }
    const reply = await this.client.ask('chat/sendmessage', data, { quiet: true })
    if (reply) message.merge({ iTimestamp: Date.now() / 1000, ...reply })
    message.sStatus = reply ? '' : 'error'
    // A page that came meanwhile may hold it, too.
    const id = message.getId()
    const isTwin = (other: ChatMessage) => other !== message && isSameId(other.getId(), id)
    if (id && this.items.some(isTwin)) this.items = this.items.filter(other => other !== message)
    if (!this.closed) return this.noteFate(text, !!reply)
    if (this.client.closed) return
    // Nobody sees it there any more. The conversation may be open again, from before it was stored.
    if (reply) return this.client.arrived.emit([{ ...reply, sentTo: this.partnerId }])
    this.client.returnText(this.partnerId, text)
    void $modal.alert(t('Message was not delivered'))
  }

  /** What has been sent once more needn't return. */
  private noteFate(text: string, isDelivered: boolean): void {
    const others = this.undelivered.filter(other => other !== text)
    this.undelivered = isDelivered ? others : [...others, text]
  }

  private addSendingMessage(fields: object): ChatMessage {
    const message = this.makeRecord({
      ...fields,
      iMessageId: 0,
      iTimestamp: 0,
      sStatus: 'sending',
      place: this.getEnd(),
    })
    this.items = [...this.items, message]
    this.noItems = false
    return message
  }
}
