import { starOutline } from 'ionicons/icons'
import { isSet } from '@/global/request/values'
import type { ItemTab } from '@/global/ui/page/item-tab.vue'
import ReviewList from './review-list.vue'
import type { Reviewed, Reviews } from './reviews'

/**
 * The tab with the reviews on the page of what they are about. `address` is the tab's own. The package declares the two
 * forms:
 *
 *     { path: '/vtlistings_listing/:id/add_review', sample: …, component: form, props: { reviews }, history: false },
 *     { path: '/vtlistings_listing/edit_review/:iReviewId', sample: …, component: form, props: { reviews }, history: false },
 */
export const getReviewsTab = (reviews: Reviews, reviewed: Reviewed, address: string): ItemTab => ({
  id: 'reviews',
  label: 'Reviews',
  address,
  icon: starOutline,
  count: reviewed[reviews.total],
  add: isSet(reviewed.bCanReview) && reviews.toAdd(reviewed.getId()),
  addLabel: 'Add Review',
  component: ReviewList,
  props: { reviews, reviewed },
})
