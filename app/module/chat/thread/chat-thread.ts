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

/** Behind everything that the server has. */
const LAST = 1e15

/**
 * What two members say to one another: what the server has, what comes meanwhile, and what the member has written and
 * the server doesn't have yet.
 */
export class ChatThread<T extends ChatRow = ChatRow> extends Thread<T> {
  constructor(
    private readonly client: ChatClient,
    /** As it goes out to the server. */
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
        getRows: reply => this.take(getRows ? getRows(reply) : reply),
      },
      isShort: !!past,
    })
    onScopeDispose(client.arrived.add(this.addNewMessage))
    watch(() => client.outbox.to(partnerId), this.showUnsent, { immediate: true, flush: 'sync' })
    // What is on the screen is read. But what the partner has said just before the member's own words may still be missing.
    const getRead = () => this.items.filter(message => this.isJoined(message) || !message.isOwner())
    watch(
      () => !this.closed && !this.isFirstLoad && getRead(),
      read => read && client.noteRead(partnerId, read),
    )
    // What the member says elsewhere comes only so.
    repeat(15_000, this.catchUp)
  }

  private take(reply: unknown): unknown {
    const rows = readRows(reply)
    if (!rows) return reply
    if (!this.closed) this.client.notePage(this.partnerId, rows)
    // What has no id of its own stays behind the message before it.
    let place = 0
    return rows.map(row => {
      place = Number(row.iMessageId) || place + 0.001
      return row.iMessageId ? row : { ...row, place }
    })
  }

  private addNewMessage(messages: Record<string, any>[]): void {
    this.addNews(messages.filter(message => isSameId(this.client.getPartner(message), this.partnerId)))
    // A socket leaves nothing out, so there is no hurry to read what was said before.
    this.isBehind &&= !this.client.kind.thread.past
  }

  private showUnsent(all: Outgoing[]): void {
    const rows = all.map((unsent, i) => {
      const place = LAST + i
      const row = this.items.find(message => message.unsent === unsent)
      return row ? Object.assign(row, { place }) : this.makeRecord({ ...draw(unsent), unsent, place })
    })
    this.items = [...this.items.filter(message => !message.unsent), ...rows]
  }

  /** Pulled down, it reads the newest ones where there are no older ones to be had. */
  override async refresh(): Promise<void> {
    if (this.client.kind.thread.past && !this.isFirstLoad) await this.catchUp()
    else await super.refresh()
  }
}

/** As the server would send it, in the words of all chats. */
function draw({ key, text, sticker, photos }: Outgoing): Record<string, unknown> {
  const markup = sticker ? `<img src="${sticker.image}">` : escapeHTML(text)
  const sType = sticker ? 'sticker' : photos ? 'file' : 'text'
  return { iMessageId: `unsent-${key}`, iSenderId: $viewer.get('iUserId'), sMessage: markup, sText: markup, sType }
}
