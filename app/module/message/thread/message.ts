import { ListController } from '@/global/base/list/list-controller'
import { Model } from '@/global/base/item/model'
import { once } from '@/global/base/list/paging'
import { type Id, readList, readText, type Text } from '@/global/base/item/values'
import type { Message } from '@/global/ui/thread/message'
import type { Fields } from '@/module/activity/post/post'

export class MailMessage extends Model implements Message {
  override idAttribute = 'iMessageId'
  override sModelType = 'message'

  declare iMessageId?: Id
  declare sBody?: Text
  declare sImage?: string
  /** One attachment at most, in spite of the name. */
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
  getAttachment(): Fields | undefined {
    return readList([this.aAttachments])[0]
  }
}

/** The whole conversation comes at once: the site knows no pages here. */
export const listMessages = (iItemId: string): ListController<MailMessage> =>
  new ListController({
    apiService: 'message/detail',
    itemModel: MailMessage,
    query: { iItemId },
    paging: once,
    goesUp: true,
    cache: false,
  })
