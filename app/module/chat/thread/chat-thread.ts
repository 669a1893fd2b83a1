import { onScopeDispose, watch } from 'vue'
import { type Id, isSameId, readRows } from '@/global/request/values'
import { repeat } from '@/global/visit/repeat'
import { $viewer } from '@/global/session/viewer'
import { escapeHTML } from '@/global/text/markup'
import type { Message } from '@/global/ui/thread/message'
import { Thread } from '@/global/ui/thread/thread'
import type { ChatClient } from '../client/chat-client'
import type { Outgoing } from '../client/outgoing'

export interface ChatRow extends Message {
  unsent?: Outgoing
}

/** The place of the first unsent message, behind all that the server has. */
const FIRST_UNSENT = 1e15

/**
 * The messages of a conversation with one partner: those that were loaded, new ones as they arrive, and at the end those
 * that the member has written and the server doesn't have yet.
 */
export class ChatThread<T extends ChatRow = ChatRow> extends Thread<T> {
  constructor(
    private readonly client: ChatClient,
    /** Sent to the server unchanged, as a number or as text. */
    readonly partnerId: Id,
    itemModel: new () => T,
  ) {
    const { api, past, getRows } = client.kind.thread
    super({
      itemModel,
      page: {
        api,
        data: () => client.getThreadQuery(partnerId),
        load: client.load(api),
        getRows: reply => this.preparePage(getRows ? getRows(reply) : reply),
      },
      isShort: !!past,
    })
    onScopeDispose(client.newMessages.add(this.addNewMessage))
    watch(() => client.outbox.getAllTo(partnerId), this.showUnsent, { immediate: true, flush: 'sync' })
    // Messages on the screen count as read, and so do all before them. The member's own count only after they were loaded
    // with a page, because until then one of the partner's may be missing before them.
    const getRead = () => this.items.filter(message => this.isJoined(message) || !message.isOwner())
    watch(
      () => !this.closed && !this.isFirstLoad && getRead(),
      read => read && client.onShown(partnerId, read),
    )
    // Also loads what the member writes on another device, which isn't always reported.
    repeat(15_000, this.catchUp)
  }

  private preparePage(reply: unknown): unknown {
    const rows = readRows(reply)
    if (!rows) return reply
    if (!this.closed) this.client.onPageLoaded(this.partnerId, rows)
    // A row without an id, such as a separator, stays after the message before it.
    let place = 0
    return rows.map(row => {
      place = Number(row.iMessageId) || place + 0.001
      return row.iMessageId ? row : { ...row, place }
    })
  }

  private addNewMessage(messages: Record<string, any>[]): void {
    this.addNews(messages.filter(message => isSameId(this.client.getPartnerId(message), this.partnerId)))
    // A chat with `past` has a socket, which reports every message. So nothing is missing that must be loaded at once.
    this.isBehind &&= !this.client.kind.thread.past
  }

  private showUnsent(all: Outgoing[]): void {
    const rows = all.map((unsent, i) => {
      const place = FIRST_UNSENT + i
      const row = this.items.find(message => message.unsent === unsent)
      return row ? Object.assign(row, { place }) : this.makeRecord({ ...toRow(unsent), unsent, place })
    })
    this.items = [...this.items.filter(message => !message.unsent), ...rows]
  }

  /** Pulling the list down loads older messages, or the newest ones in a chat that can't load older pages. */
  override async refresh(): Promise<void> {
    if (this.client.kind.thread.past && !this.isFirstLoad) await this.catchUp()
    else await super.refresh()
  }
}

/** Turns an unsent message into a row as the server would send it. It has the field names of all chats. */
function toRow({ key, text, sticker, photos }: Outgoing): Record<string, unknown> {
  const markup = sticker ? `<img src="${sticker.image}">` : escapeHTML(text)
  const sType = sticker ? 'sticker' : photos ? 'file' : 'text'
  return { iMessageId: `unsent-${key}`, iSenderId: $viewer.get('iUserId'), sMessage: markup, sText: markup, sType }
}
