import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { readInteger } from '@/global/request/values'
import type { Review } from './review'
import type { Reviewed, ReviewKind } from './reviews'

export class ReviewActions extends ItemController<Review> {
  constructor(
    item: Review,
    private readonly reviews: ReviewKind,
    private readonly reviewed: Reviewed,
  ) {
    super(item)
  }

  override getActions(): ItemAction[] {
    const { item, reviews } = this
    const { menu, isAuthorOnly } = reviews
    return [
      {
        text: menu.edit,
        address: reviews.getEditAddress(item.getId()),
        show: isAuthorOnly ? item.isOwner() : item.canEdit(),
      },
      this.deletion({
        text: menu.delete,
        api: `${reviews.apiPrefix}/delete_review`,
        ask: menu.ask,
        toast: menu.toast,
        onSuccess: this.updateReviewed,
        show: isAuthorOnly ? item.isOwner() : item.canDelete(),
      }),
    ]
  }

  /** Counts one review less, and updates whether the member may write a new one. */
  private updateReviewed(reply: object): void {
    const { reviewed, reviews } = this
    reviewed.merge({
      bCanReview: reviews.canReviewAgain(reply) ?? reviewed.bCanReview,
      [reviews.countField]: Math.max(readInteger(reviewed[reviews.countField]) - 1, 0),
    })
  }
}
