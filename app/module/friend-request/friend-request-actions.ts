import { itemActed } from '@/global/base/item/item-events'
import { ItemController } from '@/global/base/item/item-controller'
import type { English } from '@/global/language/language'
import { $counters } from '@/global/session/counters'
import type { FriendRequest } from './friend-request'

/** The answer shows at once. If the site refuses it, the buttons come back. */
export class FriendRequestActions extends ItemController<FriendRequest> {
  isProcessingConfirm = false
  isConfirmed = false
  isProcessingDeny = false
  isDenied = false

  constructor(
    item: FriendRequest,
    private readonly onAnswered: () => void,
  ) {
    super(item)
  }

  get answer(): English {
    if (this.isProcessingConfirm || this.isConfirmed) return 'Confirmed'
    return this.isProcessingDeny || this.isDenied ? 'Denied' : ''
  }

  async onConfirm(): Promise<void> {
    this.isConfirmed = await this.tell('friend/confirm', 'isProcessingConfirm')
  }

  async onDeny(): Promise<void> {
    this.isDenied = await this.tell('friend/deny', 'isProcessingDeny')
  }

  private async tell(api: string, busy: string): Promise<boolean> {
    const isDone = await this.submit(api, { iUserId: this.item.getId() }, { busy })
    // After a refusal the member may have taken the request back.
    if (isDone) this.onAnswered()
    else itemActed.emit(this.item)
    void $counters.getStat()
    return isDone
  }
}
