import { watch } from 'vue'
import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { itemDeleted } from '@/global/base/item/item-events'
import { ItemLoader } from '@/global/base/load/item-loader'
import { $counters } from '@/global/session/counters'
import type { Thread } from '@/global/ui/thread/thread'
import { Conversation } from '../inbox/conversation'
import { createMessageThread, type MailMessage } from './message'

/** The screen of a conversation. The site sends its subject and its people in one response, and its messages in another. */
export class ConversationPage extends ItemController<Conversation> {
  readonly messages: Thread<MailMessage>
  private readonly loader: ItemLoader<Conversation>

  constructor(private readonly id: string) {
    const blank = Conversation.from({ iConversationId: id })
    // Not cached, because a reply may have arrived a moment ago.
    const loader = new ItemLoader(blank, 'message/conversation_detail', {
      cache: false,
      afterDeletion: '/app/messages',
    })
    super(loader.item)
    this.loader = loader
    this.messages = createMessageThread(id)
    void this.messages.loadMore()
    // If the number of new messages grows, one of them may be a reply in this conversation.
    watch(
      () => Number($counters.get().totalMessage),
      (count, lastCount) => {
        if (count > lastCount && !this.closed) void this.messages.reloadNewestPage()
      },
    )
  }

  get isReady(): boolean {
    return this.loader.isReady
  }
  get error(): unknown {
    return this.loader.error
  }
  async load(): Promise<void> {
    await Promise.all([this.loader.load(), this.messages.retry()])
  }
  async refresh(): Promise<void> {
    await Promise.all([this.loader.refresh(), this.messages.refresh()])
  }

  reply(): void {
    this.goToPage(`${this.item.getUrl()}/reply`)
  }

  override getActions(): ItemAction[] {
    return [
      { text: 'Reply', run: this.reply, show: this.item.canReply() },
      { text: 'Delete', run: this.deleteConversation, destructive: true },
    ]
  }

  private async deleteConversation(): Promise<void> {
    const ask = 'Are you sure you want to delete this conversation?'
    const onSuccess = () => itemDeleted.emit(this.item)
    await this.send('message/delete', { iItemId: this.id }, { ask, onSuccess })
  }
}
