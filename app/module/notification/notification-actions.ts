import { ItemController } from '@/global/base/item/item-controller'
import type { ListController } from '@/global/base/list/list-controller'
import { $menu } from '@/global/navigation/menu'
import { findScreen } from '@/global/navigation/navigation'
import { sayNoScreen } from '@/global/navigation/router'
import { $http2 } from '@/global/request/http2'
import { readEmptyList } from '@/global/request/reply'
import { $counters } from '@/global/session/counters'
import { loadAllPackages } from '@/global/screens'
import type { Notification } from './notification'

/** What a tap on a notification does. */
export class NotificationActions extends ItemController<Notification> {
  constructor(
    item: Notification,
    private readonly list: ListController<Notification>,
  ) {
    super(item)
  }

  async makeRead(): Promise<void> {
    // One at a time: the list closes with the first that opens, and what is read isn't listed again.
    if (this.list.isProcessing) return
    const data = { iNotificationId: this.item.getId() }
    // If the list is closed, the member may have opened the menu for something else.
    const closeMenu = () => this.closed || $menu.close()
    // A load gives up soon and may be sent twice. Here neither does harm.
    const via = () =>
      $http2.post('notification/makeread', data, { kind: 'load' }).catch(readEmptyList).finally(closeMenu)
    // The numbers were read when the list closed, which may have been too early.
    const whenDone = () => void (this.closed && $counters.getStat())
    if (!(await this.send('notification/makeread', data, { quiet: true, via, whenDone, on: this.list }))) return
    await loadAllPackages()
    const address = findScreen(this.item.getUrl())
    if (address) {
      this.list.remove(this.item.getId())
      this.goToPage(address)
    } else if (!this.closed) sayNoScreen()
  }
}
