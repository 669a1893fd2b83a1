import { onScopeDispose, watch } from 'vue'
import { ListController } from '@/global/base/list/list-controller'
import { once, type Query } from '@/global/base/list/paging'
import { isSameId } from '@/global/base/item/values'
import { Thread } from '@/global/ui/thread/thread'
import type { VtchatClient } from '../client/vtchat-client'
import { readDays, readMessages, VtchatMessage } from './message'

const API = 'vtchat/threadInfo'
const isWith = (partner: string, { iSenderId, iReceiverId }: Record<string, any>) =>
  isSameId(iSenderId, partner) || isSameId(iReceiverId, partner)

/** The last messages with a partner, and what comes while they're read. */
export class VtchatMessageListCtrl extends Thread<VtchatMessage> {
  constructor(
    private readonly client: VtchatClient,
    private readonly partnerId: string,
  ) {
    super({
      itemModel: VtchatMessage,
      page: { api: API, data: {} },
      list: {
        load: client.load(API),
        getQueryData: () => this.getQuery(),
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

  /** What comes over the line meanwhile stays. */
  override refresh(): Promise<void> {
    return this.catchUp()
  }

  /** While there was no line to the server, nothing came. */
  private async catchUp(quiet?: true): Promise<void> {
    const reply = await this.send(API, this.getQuery(), { isPoll: true, quiet })
    if (!reply) return
    const rows = readMessages(reply)
    // Nothing tells whether they are among those that came.
    if (rows.length) this.items = this.items.filter(message => message.getId())
    Object.assign(this, { isFirstLoad: false, isWaiting: false, canLoadMore: false, noItems: !rows.length })
    this.addNews(this.place(rows))
  }
}

/** What was said in a certain time, day by day. */
export class VtchatHistoryCtrl extends ListController<VtchatMessage> {
  sType = 'yesterday'

  constructor(client: VtchatClient, iUserId: string) {
    const action = 'getOldConversation'
    super({
      itemModel: VtchatMessage,
      load: client.load('vtchat/getOldConversation'),
      getQueryData: () => ({ action, sType: this.sType, sUserIdHash: client.config?.sUserIdHash, iUserId }),
      getRows: readDays,
      getExtraFields: () => ({ isOld: true }),
      paging: once,
      // The rest may still be on its way.
      order: (a, b) => Number(!!a.isLive) - Number(!!b.isLive),
    })
    const add = (messages: Record<string, any>[]) => {
      const ours = messages.filter(message => isWith(iUserId, message)).map(message => ({ ...message, isLive: true }))
      this.items = [...this.items, ...this.prepareItems(ours)]
      this.noItems &&= !this.items.length
    }
    onScopeDispose(client.arrived.add(add))
  }
}
