import { onScopeDispose } from 'vue'
import { type Id, isSameId, readRows, whole } from '@/global/base/item/values'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { $viewer } from '@/global/session/viewer'
import { escapeHTML, plainLines } from '@/global/text/markup'
import { Thread } from '@/global/ui/thread/thread'
import type { ChatClient, Lost } from '../client/chat-client'
import { ChatMessage } from './message'

/**
 * What two members have said to one another. The member's own texts show at once, and then whether they have arrived.
 */
export class MessageList extends Thread<ChatMessage> {
  constructor(
    private readonly client: ChatClient,
    private readonly partnerId: Id,
  ) {
    const api = 'chat/getmessages'
    const about = { iItemId: partnerId, sItemType: client.kind.name, sAction: 'more', user_id: $viewer.get('iUserId') }
    super({
      itemModel: ChatMessage,
      page: {
        api,
        data: { iMessageAmount: 10, ...about },
        load: client.load(api),
        getRows: reply => this.takePage(reply),
      },
    })
    onScopeDispose(client.arrived.add(this.addNewMessage))
    // Texts that weren't delivered return to the box, since their rows are gone with the screen.
    onScopeDispose(() => {
      const rows = this.lost.filter(({ isInBox }) => !isInBox)
      for (const row of rows) row.isInBox = true
      if (rows.length) client.returnText(partnerId, rows.map(({ text }) => text).join('\n'))
    })
  }

  private get lost(): Lost[] {
    return this.client.lost[String(this.partnerId)] ?? []
  }
  private set lost(lost: Lost[]) {
    this.client.lost[String(this.partnerId)] = lost
  }

  /** Forgets lost texts that have turned out to have arrived. */
  private noteArrived(rows: Record<string, any>[]): void {
    const ours = rows.filter(({ iSenderId }) => isSameId(iSenderId, $viewer.get('iUserId')))
    this.lost = this.lost.filter(({ text, after, isInBox }) => {
      const isSame = ({ sMessage }: { sMessage?: unknown }) => plainLines(sMessage) === plainLines(escapeHTML(text))
      if (!ours.some(row => whole(row.iMessageId) > after && isSame(row))) return true
      if (isInBox) this.client.takeText(this.partnerId, text)
      this.items = this.items.filter(message => message.sStatus !== 'error' || !isSame(message))
      return false
    })
  }

  private takePage(reply: unknown): unknown {
    const rows = readRows(reply)
    // Texts that were sent before the first page had come follow behind it.
    const last = whole(rows?.at(-1)?.iMessageId)
    if (this.isFirstLoad) for (const message of this.items) if (message.place) message.place += last
    this.client.noteSeen(rows ?? [])
    this.noteArrived(rows ?? [])
    return reply
  }

  private addNewMessage(messages: Record<string, any>[]): void {
    const ours = messages.filter(({ iSenderId, sentTo }) => isSameId(sentTo ?? iSenderId, this.partnerId))
    if (!ours.length) return
    this.noteArrived(ours)
    this.addNews(ours)
  }

  async onSendMessage(text: string): Promise<void> {
    const user_id = $viewer.get('iUserId')
    const sMessage = escapeHTML(text)
    const after = this.isFirstLoad ? Infinity : Math.max(0, ...this.items.map(item => whole(item.getId())))
    const message = this.addSendingMessage({ iSenderId: user_id, sMessage })
    const data = { sMessage, iItemId: this.partnerId, sItemType: this.client.kind.name, user_id }
    // One after the other, or a short text would overtake a long one.
    const inOrder = { busy: `isSendingTo${this.partnerId}`, everyTap: true }
    const reply = await this.client.ask('chat/sendmessage', data, { ...inOrder, quiet: true, needs: 'iMessageId' })
    if (reply) message.merge({ iTimestamp: Date.now() / 1000, ...reply })
    message.sStatus = reply ? '' : 'error'
    // A page that came meanwhile may hold it, too.
    const id = message.getId()
    const isTwin = (other: ChatMessage) => other !== message && isSameId(other.getId(), id)
    if (id && this.items.some(isTwin)) this.items = this.items.filter(other => other !== message)
    if (this.client.closed) return
    // An earlier try with the same text needn't return to the box any more.
    this.lost = this.lost.filter(other => other.text !== text)
    if (!reply) this.lost.push({ text, after, isInBox: this.closed })
    if (!this.closed) return
    // The conversation was closed. It may be open again, with messages that were loaded before this one was stored.
    if (reply) return this.client.arrived.emit([{ ...reply, sentTo: this.partnerId }])
    this.client.returnText(this.partnerId, text)
    void $modal.alert(t('Message was not delivered'))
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
