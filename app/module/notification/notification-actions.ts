import { ItemController } from '@/global/base/item/item-controller'
import type { ListController } from '@/global/base/list/list-controller'
import { $menu } from '@/global/navigation/menu'
import { findScreenAddress } from '@/global/navigation/navigation'
import { showMissingScreenToast } from '@/global/navigation/router'
import { $http2 } from '@/global/request/http2'
import { isRefusedByServer } from '@/global/request/reply'
import { $counters } from '@/global/session/counters'
import { loadAllPackages } from '@/global/screens'
import type { Notification } from './notification'

export class NotificationActions extends ItemController<Notification> {
  constructor(
    item: Notification,
    private readonly list: ListController<Notification>,
  ) {
    super(item)
  }

  /** Marks the notification as read, removes it from the list, and opens what it's about. */
  async makeRead(): Promise<void> {
    // The list closes with the first notification that opens. A second one would be marked as read without being seen.
    if (this.list.isProcessing) return
    const isMarked = await this.reportAsRead()
    if (!isMarked) return
    await loadAllPackages()
    const address = findScreenAddress(this.item.getUrl())
    if (address) {
      this.list.remove(this.item.getId())
      this.goToPage(address)
    } else if (!this.closed) showMissingScreenToast()
  }

  /** Tells the site that the member has opened the notification, and closes the menu with the list. */
  private reportAsRead(): Promise<unknown> {
    const api = 'notification/makeread'
    const data = { iNotificationId: this.item.getId() }
    const closeMenu = () => {
      // If the list has closed meanwhile, the member may have opened the menu for something else, so it stays open.
      if (!this.closed) $menu.close()
    }
    // If the response is empty or gets lost, the notification opens all the same: the site may have marked it as read, and
    // would no longer list it.
    const allowNoReply = (error: unknown) => {
      if (isRefusedByServer(error)) throw error
    }
    // To mark it as read twice does no harm. So this is a `load`, which has a short timeout and may be repeated.
    const request = () => $http2.post(api, data, { kind: 'load' }).catch(allowNoReply).finally(closeMenu)
    const onSuccess = () => {
      // If the list has closed, the counters were loaded then, perhaps before the site had marked the notification.
      if (this.closed) void $counters.getStat()
    }
    return this.send(api, data, { quiet: true, request, onSuccess, record: this.list })
  }
}
