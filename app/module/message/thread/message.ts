import { Model } from '@/global/base/item/model'
import { type Id, readList, tryReadList, readText, type Text } from '@/global/request/values'
import { $http2 } from '@/global/request/http2'
import { $counters } from '@/global/session/counters'
import type { Message } from '@/global/ui/thread/message'
import { Thread } from '@/global/ui/thread/thread'
import type { Fields } from '@/module/activity/post/post'

export class MailMessage extends Model implements Message {
  override idAttribute = 'iMessageId'
  override sModelType = 'message'

  declare iMessageId?: Id
  declare place?: number
  declare sBody?: Text
  declare sImage?: string
  /** In spite of the name, this is a single attachment. */
  declare aAttachments?: Fields | false | null

  override getPosterImageSrc(): string {
    return this.sImage || ''
  }
  getBody(): string {
    return readText(this.sBody)
  }
  getTime(): string {
    return this.fromNow()
  }
  /** Undefined if there is none, or if the site has sent something else than a record. */
  getAttachment(): Fields | undefined {
    return readList([this.aAttachments])[0]
  }
}

/** Creates the list of a conversation's messages. The site returns all of them at once, oldest first. */
export const createMessageThread = (iItemId: string): Thread<MailMessage> =>
  new Thread({
    itemModel: MailMessage,
    page: {
      api: 'message/detail',
      data: { iItemId },
      async load(query, settings) {
        const rows = await $http2.get('message/detail', query, settings)
        // The site has now marked the conversation as read, which lowers the counter of new messages. The counter is loaded
        // again at once, because `ConversationPage` only looks for new replies when it grows.
        void $counters.getStat()
        return rows
      },
      // The thread is sorted by `place`, so the messages stay in the site's order.
      getRows: reply => tryReadList(reply)?.map((row, index) => ({ ...row, place: index })),
    },
    isShort: true,
  })
