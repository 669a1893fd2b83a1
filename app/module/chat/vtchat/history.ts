import { chatbubblesOutline } from 'ionicons/icons'
import { onScopeDispose } from 'vue'
import { firstText, isSameId } from '@/global/request/values'
import { ListController } from '@/global/base/list/list-controller'
import { singlePage } from '@/global/base/list/paging'
import { historyRequest, readVtchatMessages } from '../client/chat-kinds'
import type { VtchatClient } from '../client/vtchat-client'
import { VtchatMessage } from './message'

/** The old messages with a partner, from a period that the member chooses. */
export class History extends ListController<VtchatMessage> {
  sType = 'yesterday'

  constructor(client: VtchatClient, iUserId: string) {
    super({
      itemModel: VtchatMessage,
      load: client.createListRequest(historyRequest.api),
      query: () => historyRequest.data(iUserId, client.getIdentity(), this.sType),
      getRows: reply => insertDateRows(readVtchatMessages(reply)),
      getItemExtraData: () => ({ isOld: true }),
      paging: singlePage,
      emptyText: 'No messages.',
      icon: chatbubblesOutline,
      // New messages stay at the end, even if they arrive before the old ones are loaded.
      compare: (a, b) => Number(!!a.isLive) - Number(!!b.isLive),
    })
    const addNew = (messages: Record<string, any>[]) => {
      const rows = messages
        .filter(message => isSameId(client.getPartnerId(message), iUserId))
        .map(message => ({ ...message, isLive: true }))
      this.items = [...this.items, ...this.prepareItems(rows)]
    }
    onScopeDispose(client.newMessages.add(addNew))
  }
}

/** Puts a row with the date before the first message of each day. */
function insertDateRows(messages: Record<string, any>[]): Record<string, any>[] {
  let lastDay = ''
  return messages.flatMap(message => {
    const day = firstText(message.sDate)
    const isSameDay = day === lastDay
    lastDay = day
    return isSameDay ? [message] : [{ type: 'date', sDate: day }, message]
  })
}
