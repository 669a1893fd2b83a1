import type { Model } from '@/global/base/item/model'
import type { Count, Flag, Id } from '@/global/request/values'
import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { Reply } from '@/global/request/reply'

/** Something that can be reviewed. It has one of the two fields for the number of reviews. */
export interface Reviewed extends Model {
  bCanReview?: Flag
  iTotalReview?: Count
  iTotalRate?: Count
}

/** How the reviews of business pages and those of listings differ. */
export interface Reviews {
  apiPrefix: string
  type: string
  /** The names of two fields: the id of the reviewed item, and the number of its reviews. */
  idField: string
  countField: 'iTotalReview' | 'iTotalRate'
  size: number
  empty: English
  /** Texts are cut off after this number of characters. */
  limit: number
  more: English
  /** Only its author can change a review, whatever else the site says. */
  isAuthorOnly?: true
  menu: { edit: English; delete: English; ask: English; toast?: false }
  /** Whether the member may write another review after theirs is deleted. */
  canReviewAgain: (reply: Reply) => Flag
  form: {
    hasTitle?: true
    placeholder: English
    /** If neither stars nor a text are entered, the error message asks for the stars and not for the text. */
    isStarsFirst?: true
  }
  toAdd: (id: Id) => string
  toEdit: (iReviewId: Id) => string
}

export const businessReviews: Reviews = {
  apiPrefix: 'vtbusinesspages',
  type: 'vtbusinesspages_review',
  idField: 'iBusinessId',
  countField: 'iTotalReview',
  size: 10,
  empty: 'No reviews have been posted in this business yet.',
  limit: 200,
  more: 'More',
  menu: { edit: 'Edit', delete: 'Delete', ask: 'Do you want to delete this review?', toast: false },
  canReviewAgain: ({ bCanReview }) => bCanReview,
  form: { hasTitle: true, placeholder: 'Write your review here...', isStarsFirst: true },
  toAdd: id => toAddress('vtbusinesspages', 'business', id, 'reviews', 'add'),
  toEdit: id => toAddress('vtbusinesspages', 'review', id, 'edit'),
}

export const listingReviews: Reviews = {
  apiPrefix: 'vtlisting',
  type: 'vtlistings_review',
  idField: 'iListingId',
  countField: 'iTotalRate',
  size: 20,
  empty: 'No reviews have been posted in this listing yet.',
  limit: 250,
  more: 'View More',
  isAuthorOnly: true,
  menu: { edit: 'Edit review', delete: 'Delete review', ask: 'Do you want to delete your review?' },
  canReviewAgain: () => 1,
  form: { placeholder: 'Write your review here' },
  toAdd: id => toAddress('vtlistings_listing', id, 'add_review'),
  toEdit: id => toAddress('vtlistings_listing', 'edit_review', id),
}
