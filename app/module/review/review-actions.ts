import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { readInteger } from '@/global/request/values'
import type { Review } from './review'
import type { Reviewed, Reviews } from './reviews'

/** The actions of a review: edit and delete. */
export class ReviewActions extends ItemController<Review> {
  constructor(
    item: Review,
    private readonly reviews: Reviews,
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
        address: reviews.toEdit(item.getId()),
        show: isAuthorOnly ? item.isOwner() : item.canEdit(),
      },
      this.deletion({
        text: menu.delete,
        api: `${reviews.apiPrefix}/delete_review`,
        ask: menu.ask,
        toast: menu.toast,
        whenDone: this.onDeleted,
        show: isAuthorOnly ? item.isOwner() : item.canDelete(),
      }),
    ]
  }

  private onDeleted(reply: object): void {
    const { reviewed, reviews } = this
    reviewed.merge({
      bCanReview: reviews.canReviewAgain(reply) ?? reviewed.bCanReview,
      [reviews.countField]: Math.max(readInteger(reviewed[reviews.countField]) - 1, 0),
    })
  }
}
