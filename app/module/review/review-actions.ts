import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { readInteger } from '@/global/request/values'
import type { Reply } from '@/global/request/reply'
import type { Review } from './review'
import type { Reviewed, ReviewKind } from './reviews'

export class ReviewActions extends ItemController<Review> {
  constructor(
    item: Review,
    private readonly kind: ReviewKind,
    private readonly reviewed: Reviewed,
  ) {
    super(item)
  }

  override getActions(): ItemAction[] {
    const { item, kind } = this
    const { menu, isAuthorOnly } = kind
    return [
      {
        text: menu.edit,
        address: kind.getEditAddress(item.getId()),
        show: isAuthorOnly ? item.isOwner() : item.canEdit(),
      },
      this.deletion({
        text: menu.delete,
        api: `${kind.apiPrefix}/delete_review`,
        ask: menu.ask,
        toast: menu.toast,
        onSuccess: this.applyDeletion,
        show: isAuthorOnly ? item.isOwner() : item.canDelete(),
      }),
    ]
  }

  /** Counts one review less, and updates whether the member may write a new one. */
  private applyDeletion(reply: Reply): void {
    const { reviewed, kind } = this
    // Whoever has deleted their own review may write another one.
    const canReview = kind.isAuthorOnly ? 1 : reply.bCanReview
    reviewed.merge({
      bCanReview: canReview ?? reviewed.bCanReview,
      [kind.countField]: Math.max(readInteger(reviewed[kind.countField]) - 1, 0),
    })
  }
}
