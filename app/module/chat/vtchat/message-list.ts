import { onScopeDispose, watch } from 'vue'
import { once, type Query } from '@/global/base/list/paging'
import { Thread } from '@/global/ui/thread/thread'
import type { VtchatClient } from '../client/vtchat-client'
import { isWith, readMessages, VtchatMessage } from './message'

const API = 'vtchat/threadInfo'

/** The last messages with a partner, and what comes while they're read. */
export class VtchatMessageList extends Thread<VtchatMessage> {
  constructor(
    private readonly client: VtchatClient,
    private readonly partnerId: string,
  ) {
    super({
      itemModel: VtchatMessage,
      page: { api: API, data: {} },
      list: {
        load: client.load(API),
        query: () => this.getQuery(),
        getRows: reply => this.place(readMessages(reply)),
        paging: once,
      },
    })
    onScopeDispose(client.arrived.add(this.addNewMessage))
    watch(
      () => client.socket.isOpen,
      isOpen => isOpen && this.catchUp(true),
    )
  }

  private getQuery(): Query {
    const { sUserIdHash } = this.client.config ?? {}
    return { action: 'threadInfo', iReceiver: 0, iMessageId: 0, iNew: 0, sUserIdHash, iFriendId: this.partnerId }
  }

  /** What has no id of its own stays behind the message before it. */
  private place(rows: Record<string, any>[], start = 0): object[] {
    let last = start
    return rows.map(row => {
      last = Number(row.iMessageId) || last + 0.001
      return row.iMessageId ? row : { ...row, place: last }
    })
  }

  private addNewMessage(messages: Record<string, any>[]): void {
    const ours = messages.filter(message => isWith(this.partnerId, message))
    if (ours.length) this.addNews(this.place(ours, this.getEnd()))
  }

  /** Keeps messages that come over the socket meanwhile. */
  override refresh(): Promise<void> {
    return this.catchUp()
  }

  /** Loads what was missed while there was no connection. */
  private async catchUp(quiet?: true): Promise<void> {
    const reply = await this.send(API, this.getQuery(), { isPoll: true, quiet })
    if (!reply) return
    const rows = readMessages(reply)
    // Messages without an id can't be told from those that came, so these replace them.
    if (rows.length) this.items = this.items.filter(message => message.getId())
    Object.assign(this, { isFirstLoad: false, isWaiting: false, canLoadMore: false, noItems: !rows.length })
    this.addNews(this.place(rows))
  }
}
