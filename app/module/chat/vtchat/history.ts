import { chatbubblesOutline } from 'ionicons/icons'
import { onScopeDispose } from 'vue'
import { firstText, isSameId } from '@/global/request/values'
import { ListController } from '@/global/base/list/list-controller'
import { singlePage } from '@/global/base/list/paging'
import { past, readMessages } from '../client/chat-kinds'
import type { VtchatClient } from '../client/vtchat-client'
import { VtchatMessage } from './message'

/** What was said in a certain time, day by day. */
export class History extends ListController<VtchatMessage> {
  sType = 'yesterday'

  constructor(client: VtchatClient, iUserId: string) {
    super({
      itemModel: VtchatMessage,
      load: client.load(past.api),
      query: () => past.data(iUserId, client.getIdentity(), this.sType),
      getRows: readDays,
      getItemExtraData: () => ({ isOld: true }),
      paging: singlePage,
      empty: 'No messages.',
      icon: chatbubblesOutline,
      // New messages stay last, even if the history comes after them.
      order: (a, b) => Number(!!a.isLive) - Number(!!b.isLive),
    })
    const add = (messages: Record<string, any>[]) => {
      const ours = messages
        .filter(message => isSameId(client.getPartner(message), iUserId))
        .map(message => ({ ...message, isLive: true }))
      this.items = [...this.items, ...this.prepareItems(ours)]
    }
    onScopeDispose(client.arrived.add(add))
  }
}

/** The messages of a reply, with a line before each day. */
function readDays(reply: any): Record<string, any>[] {
  let day = ''
  return readMessages(reply).flatMap(message => {
    const last = day
    day = firstText(message.sDate)
    return day === last ? [message] : [{ type: 'date', sDate: day }, message]
  })
}
