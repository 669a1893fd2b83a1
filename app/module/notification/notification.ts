import { ItemActions } from '@/global/base/item/item-actions'
import type { ListController } from '@/global/base/list/list-controller'
import { Model } from '@/global/base/item/model'
import { readText, type Text } from '@/global/base/item/values'
import { $http2 } from '@/global/request/http2'
import { $menu } from '@/global/navigation/menu'
import { allPackages } from '@/global/screens'
import { findScreen } from '@/global/navigation/navigation'
import { getNotificationAddress } from '@/global/navigation/notification-routes'
import { sayNoScreen } from '@/global/navigation/router'

export class Notification extends Model {
  override idAttribute = 'iNotificationId'
  override sModelType = 'notification'
  declare sType?: string
  declare sMessage?: Text

  override getUrl(): string {
    return getNotificationAddress(this) ?? ''
  }

  /** The whole row leads somewhere, so the links in its message only stand out. */
  getMessageParsed(): string {
    return readText(this.sMessage)
      .replace(/<a(\s[^>]*)?>/gi, '<b>')
      .replace(/<\/a\s*>/gi, '</b>')
  }
}

export class NotificationActions extends ItemActions<Notification> {
  private readonly list: ListController<Notification>

  constructor(item: Notification, list: ListController<Notification>) {
    super(item)
    this.list = list
  }

  async makeRead(): Promise<void> {
    const data = { iNotificationId: this.item.getId() }
    const via = async () => {
      // Nobody waits long for this, and a second time does no harm.
      const reply = await $http2.post('notification/makeread', data, { isLoad: true })
      // Whoever has left the list may be using the menu again.
      if (!this.closed) $menu.close()
      return reply
    }
    // One at a time: the list closes with the first that opens, and what is read isn't listed again.
    if (!(await this.send('notification/makeread', data, { quiet: true, via, on: this.list }))) return
    await allPackages()
    const address = findScreen(this.item.getUrl())
    if (!address) return sayNoScreen()
    this.list.remove(this.item.getId())
    this.goToPage(address)
  }
}
