import { Model } from '@/global/base/item/model'
import { readText, type Text } from '@/global/request/values'
import { getNotificationAddress } from '@/global/navigation/notification-routes'

export class Notification extends Model {
  override idAttribute = 'iNotificationId'
  override sModelType = 'notification'
  declare sType?: string
  declare sMessage?: Text

  override getUrl(): string {
    return getNotificationAddress(this) ?? ''
  }

  /** Returns the message with bold text in place of links, because a tap anywhere in the row opens the notification. */
  getMessageParsed(): string {
    return readText(this.sMessage)
      .replace(/<a(\s[^>]*)?>/gi, '<b>')
      .replace(/<\/a\s*>/gi, '</b>')
  }
}
