import { onScopeDispose, watch } from 'vue'
import { type Id, isSameId, tryReadList } from '@/global/request/values'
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

/** Messages are sorted by id. Unsent ones get places from this number on, which is higher than any id. */
const FIRST_UNSENT = 1e15

/**
 * The messages of a conversation with one partner: those that were loaded, then new ones as they arrive, and at the end
 * those in the outbox, which the server doesn't have yet.
 */
export class ChatThread<T extends ChatRow = ChatRow> extends Thread<T> {
  constructor(
    private readonly client: ChatClient,
    readonly partnerId: Id,
    itemModel: new () => T,
  ) {
    const { api, isShort, getRows } = client.kind.thread
    super({
      itemModel,
      page: {
        api,
        data: () => client.getThreadQuery(partnerId),
        load: client.createListRequest(api),
        getRows: reply => this.receivePage(getRows(reply)),
      },
      isShort,
    })
    onScopeDispose(client.newMessages.add(this.addNewMessage))
    watch(() => client.outbox.getAllTo(partnerId), this.updateUnsentRows, { immediate: true, flush: 'sync' })
    watch(this.getReadMessages, messages => {
      if (messages) client.markRead(partnerId, messages)
    })
    // The server doesn't always report what the member writes on another device.
    repeat(15_000, this.reloadNewestPage)
  }

  /**
   * Returns the messages that the member has read, or undefined until the conversation has loaded. Everything before the newest
   * of them will count as read, too. So what the member has just sent is left out until its page has loaded: the partner may
   * have written something before it that isn't shown yet.
   */
  private getReadMessages(): T[] | undefined {
    if (this.closed || this.isFirstLoad) return undefined
    const isJustSent = (message: T) => message.isOwner() && !this.isListed(message)
    return this.items.filter(message => !isJustSent(message))
  }

  /** Passes the rows of a loaded page to the client, and returns those that the conversation shows. */
  private receivePage(reply: unknown): unknown {
    const rows = tryReadList(reply)
    if (!rows) return reply
    if (!this.closed) this.client.updateFromPage(this.partnerId, rows)
    if (this.isFirstLoad) return withPlaces(rows)
    // The separator above the first message of a later page is left out. The page begins with another message each time, and each
    // of them would keep its own separator.
    const firstMessage = rows.findIndex(hasId)
    return withPlaces(rows.slice(Math.max(firstMessage, 0)))
  }

  /** Adds those of the messages that belong to this conversation. */
  private addNewMessage(messages: Record<string, any>[]): void {
    const added = messages.filter(message => isSameId(this.client.getPartnerId(message), this.partnerId))
    this.addNewMessages(added)
    // Only a socket also reports what the member writes on another device. Otherwise it's loaded when the partner answers.
    const isAnswered = added.some(({ iSenderId }) => isSameId(iSenderId, this.partnerId))
    if (isAnswered && !this.client.kind.hasSocket) void this.reloadNewestPage()
  }

  /** Shows what is in the outbox now: adds and removes rows at the end of the list, and keeps those that are there already. */
  private updateUnsentRows(allUnsent: Outgoing[]): void {
    const rows = allUnsent.map((unsent, i) => {
      const shownRow = this.items.find(message => message.unsent === unsent)
      const row = shownRow ?? this.makeRecord({ ...toRow(unsent), unsent })
      row.place = FIRST_UNSENT + i
      return row
    })
    this.items = [...this.items.filter(message => !message.unsent), ...rows]
  }

  /** Loads older messages, or the newest ones again if the server sends only those. */
  override async refresh(): Promise<void> {
    if (this.client.kind.thread.isShort && !this.isFirstLoad) await this.reloadNewestPage()
    else await super.refresh()
  }
}

const hasId = ({ iMessageId }: Record<string, any>) => !!Number(iMessageId)

/** Gives rows without an id, such as separators, a place just after the message above them, or before the first message. */
function withPlaces(rows: Record<string, any>[]): Record<string, any>[] {
  let place = Number(rows.find(hasId)?.iMessageId ?? 0) - 0.5
  return rows.map(row => {
    place = Number(row.iMessageId) || place + 0.001
    return row.iMessageId ? row : { ...row, place }
  })
}

/** Turns an unsent message into a row as the server would send it, with the field names of all three chats. */
function toRow({ key, text, sticker, photos }: Outgoing): Record<string, unknown> {
  const markup = sticker ? `<img src="${sticker.image}">` : escapeHTML(text)
  const sType = sticker ? 'sticker' : photos ? 'file' : 'text'
  return { iMessageId: `unsent-${key}`, iSenderId: $viewer.get('iUserId'), sMessage: markup, sText: markup, sType }
}
