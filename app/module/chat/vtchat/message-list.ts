import { onScopeDispose, watch } from 'vue'
import type { Query } from '@/global/base/list/paging'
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
      page: {
        api: API,
        data: () => this.getQuery(),
        load: client.load(API),
        getRows: reply => this.place(readMessages(reply)),
      },
      isShort: true,
    })
    onScopeDispose(client.arrived.add(this.addNewMessage))
    watch(
      () => client.socket.isOpen,
      isOpen => isOpen && this.catchUp(),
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
  override async refresh(): Promise<void> {
    await this.catchUp()
  }
}
