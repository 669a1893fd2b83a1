import type { Model } from '@/global/base/item/model'
import type { Count, Flag, Id } from '@/global/request/values'
import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { Reply } from '@/global/request/reply'

/** Something that can be reviewed. The number of reviews has one of two names. */
export interface Reviewed extends Model {
  bCanReview?: Flag
  iTotalReview?: Count
  iTotalRate?: Count
}

/** How the reviews of business pages and those of listings differ. */
export interface Reviews {
  apiPrefix: string
  type: string
  /** The fields with the id of what is reviewed, and with how many reviews it has. */
  parent: string
  total: 'iTotalReview' | 'iTotalRate'
  size: number
  empty: English
  /** A text is cut behind so many characters. */
  limit: number
  more: English
  /** Only its author can change a review, whatever else the site says. */
  isAuthors?: true
  menu: { edit: English; delete: English; ask: English; toast?: false }
  /** Whether the member may write another one after theirs is deleted. */
  canReviewAgain: (reply: Reply) => Flag
  form: {
    hasTitle?: true
    placeholder: English
    /** The stars are asked for before the text. */
    isStarsFirst?: true
  }
  toAdd: (id: Id) => string
  toEdit: (iReviewId: Id) => string
}

export const businessReviews: Reviews = {
  apiPrefix: 'vtbusinesspages',
  type: 'vtbusinesspages_review',
  parent: 'iBusinessId',
  total: 'iTotalReview',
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
  parent: 'iListingId',
  total: 'iTotalRate',
  size: 20,
  empty: 'No reviews have been posted in this listing yet.',
  limit: 250,
  more: 'View More',
  isAuthors: true,
  menu: { edit: 'Edit review', delete: 'Delete review', ask: 'Do you want to delete your review?' },
  canReviewAgain: () => 1,
  form: { placeholder: 'Write your review here' },
  toAdd: id => toAddress('vtlistings_listing', id, 'add_review'),
  toEdit: id => toAddress('vtlistings_listing', 'edit_review', id),
}
