import { ItemController } from '@/global/base/item/item-controller'
import type { English } from '@/global/language/language'
import { $counters } from '@/global/session/counters'
import type { FriendRequest } from './friend-request'

/** The answer shows at once. If the site refuses it, the buttons come back. */
export class FriendRequestActions extends ItemController<FriendRequest> {
  isConfirmed = false
  isDenied = false

  get answer(): English {
    if (this.item.isProcessingConfirm || this.isConfirmed) return 'Confirmed'
    return this.item.isProcessingDeny || this.isDenied ? 'Denied' : ''
  }

  async onConfirm(): Promise<void> {
    this.isConfirmed = await this.tell('friend/confirm', 'isProcessingConfirm')
  }

  async onDeny(): Promise<void> {
    this.isDenied = await this.tell('friend/deny', 'isProcessingDeny')
  }

  private async tell(api: string, busy: string): Promise<boolean> {
    const isDone = !!(await this.send(api, { iUserId: this.item.getId() }, { on: this.item, busy }))
    void $counters.getStat()
    return isDone
  }
}
