import { ItemController } from '@/global/base/item/item-controller'
import type { English } from '@/global/language/language'
import { visibleDataOutdated } from '@/global/request/changes'
import { $counters } from '@/global/session/counters'
import type { FriendRequest } from './friend-request'

/** Accepts or denies a friend request. The answer is shown at once. If the site refuses it, the buttons come back. */
export class FriendRequestActions extends ItemController<FriendRequest> {
  answer: English = ''

  onConfirm(): Promise<void> {
    return this.sendAnswer('friend/confirm', 'Confirmed')
  }
  onDeny(): Promise<void> {
    return this.sendAnswer('friend/deny', 'Denied')
  }

  private async sendAnswer(api: string, answer: English): Promise<void> {
    if (this.answer) return
    this.answer = answer
    const reply = await this.send(api, { iUserId: this.item.getId() }, { record: this.item })
    // The screen under the list may still offer to accept the request, or lack the new friend in the list of friends.
    if (reply) visibleDataOutdated.emit()
    else this.answer = ''
    void $counters.getStat()
  }
}
