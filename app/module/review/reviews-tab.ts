import { starOutline } from 'ionicons/icons'
import { isSet } from '@/global/request/values'
import type { ItemTab } from '@/global/ui/page/item-tab.vue'
import ReviewList from './review-list.vue'
import type { Reviewed, ReviewKind } from './reviews'

/**
 * Returns the tab with the reviews, for the page of the reviewed item. `address` is that of the tab. The package must
 * also declare the screens for adding and editing a review:
 *
 *     { path: '/vtlistings_listing/:id/add_review', sample: …, component: form, props: { kind }, history: false },
 *     { path: '/vtlistings_listing/edit_review/:iReviewId', sample: …, component: form, props: { kind }, history: false },
 */
export const getReviewsTab = (kind: ReviewKind, reviewed: Reviewed, address: string): ItemTab => ({
  id: 'reviews',
  label: 'Reviews',
  address,
  icon: starOutline,
  count: reviewed[kind.countField],
  add: isSet(reviewed.bCanReview) && kind.getAddAddress(reviewed.getId()),
  addLabel: 'Add Review',
  component: ReviewList,
  props: { kind, reviewed },
})
