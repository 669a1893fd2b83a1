import type { Model } from '@/global/base/item/model'
import type { Count, Flag, Id } from '@/global/request/values'
import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { SITE_MESSAGE } from '@/global/request/send'

/** A business page or a listing. They have different fields for the number of reviews. */
export interface Reviewed extends Model {
  bCanReview?: Flag
  iTotalReview?: Count
  iTotalRate?: Count
}

/** How the reviews of business pages and those of listings differ. */
export interface ReviewKind {
  apiPrefix: string
  type: string
  /** The names of two fields: the id of the reviewed item, and the number of its reviews. */
  idField: string
  countField: 'iTotalReview' | 'iTotalRate'
  pageSize: number
  emptyText: English
  /** Reviews are cut off after this number of characters. The link `more` shows the rest. */
  limit: number
  more: English
  hasTitle?: true
  /** Only the author of a review can change or delete it, even if the site would let others do so. */
  isAuthorOnly?: true
  menu: { edit: English; delete: English; ask: English; toast: false | typeof SITE_MESSAGE }
  form: {
    placeholder: English
    /** If neither stars nor a text are entered, the error message asks for the stars and not for the text. */
    isStarsFirst?: true
  }
  getAddAddress: (id: Id) => string
  getEditAddress: (iReviewId: Id) => string
}

export const businessReviews: ReviewKind = {
  apiPrefix: 'vtbusinesspages',
  type: 'vtbusinesspages_review',
  idField: 'iBusinessId',
  countField: 'iTotalReview',
  pageSize: 10,
  emptyText: 'No reviews have been posted in this business yet.',
  limit: 200,
  more: 'More',
  hasTitle: true,
  menu: { edit: 'Edit', delete: 'Delete', ask: 'Do you want to delete this review?', toast: false },
  form: { placeholder: 'Write your review here...', isStarsFirst: true },
  getAddAddress: id => toAddress('vtbusinesspages', 'business', id, 'reviews', 'add'),
  getEditAddress: id => toAddress('vtbusinesspages', 'review', id, 'edit'),
}

export const listingReviews: ReviewKind = {
  apiPrefix: 'vtlisting',
  type: 'vtlistings_review',
  idField: 'iListingId',
  countField: 'iTotalRate',
  pageSize: 20,
  emptyText: 'No reviews have been posted in this listing yet.',
  limit: 250,
  more: 'View More',
  isAuthorOnly: true,
  menu: {
    edit: 'Edit review',
    delete: 'Delete review',
    ask: 'Do you want to delete your review?',
    toast: SITE_MESSAGE,
  },
  form: { placeholder: 'Write your review here' },
  getAddAddress: id => toAddress('vtlistings_listing', id, 'add_review'),
  getEditAddress: id => toAddress('vtlistings_listing', 'edit_review', id),
}
