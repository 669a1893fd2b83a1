import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { ListController } from '@/global/base/list/list-controller'
import { filterShown } from '@/global/dialog/overlay'
import { $history } from '@/global/navigation/router'
import { $viewer } from '@/global/session/viewer'
import { Listing } from '@/module/listing/listing'
import { Review } from './review'
import { ReviewActions } from './review-actions'
import reviewForm from './review-form'
import { businessReviews, listingReviews, type Reviewed } from './reviews'

beforeEach(() => {
  vi.spyOn($history, 'back').mockReturnValue()
  $viewer.set({ iUserId: 1 })
  onTestFinished($viewer.reset)
})

const stars = 'Rate is required'
const text = 'Review content is required'

it.each([
  [businessReviews, { iBusinessId: '72' }, [stars, text], { iRateValue: 4 }],
  [listingReviews, { iListingId: '804' }, [text, stars], { sContent: 'Tea & cake' }],
])('for $apiPrefix, asks for missing stars and text in the right order', async (reviews, parent, faults, first) => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const form = reviewForm.make({ kind: reviews, id: Object.values(parent)[0] })
  await form.save()
  Object.assign(form.data, first)
  await form.save()
  expect(alert.mock.calls.flat()).toEqual(faults)

  Object.assign(form.data, { iRateValue: 4, sContent: 'Tea & cake' })
  await form.save()
  expect(site.asked(`${reviews.apiPrefix}/add_review`)).toEqual([{ ...parent, iRateValue: 4, sContent: 'Tea & cake' }])
})

it('sends a changed review with all fields from the site, and with its text unchanged', async () => {
  const site = mockSite()
  mockDialogs()
  const form = reviewForm.make({ kind: listingReviews, iReviewId: '801001' })
  await expect.poll(() => form.isReady).toBe(true)
  form.data.iRateValue = 2
  await form.save()
  expect(site.asked('vtlisting/edit_review')).toMatchObject([
    {
      iReviewId: 801001,
      iRateValue: 2,
      sContent: expect.stringContaining('tea &amp; cake'),
      iTimeStamp: expect.any(Number),
    },
  ])
})

const flags = { bCanEdit: 1, bCanDelete: 1 }
it.each([
  ['whom the site lets do so', businessReviews, { iUserId: 2, ...flags }, 'Edit, Delete'],
  ['whom the site lets delete it', businessReviews, { iUserId: 1, bCanDelete: 1 }, 'Delete'],
  ['of a listing, whatever the site says', listingReviews, { iUserId: 1 }, 'Edit review, Delete review'],
  ['of a listing that somebody else wrote', listingReviews, { iUserId: 2, ...flags }, ''],
])('offers to change a review %s', (_whom, reviews, fields, offered) => {
  const vm = new ReviewActions(Review.from(fields), reviews, Listing.from())
  expect(
    filterShown(vm.getActions())
      .map(({ text }) => text)
      .join(', '),
  ).toBe(offered)
})

it.each([
  [businessReviews, { iTotalReview: 0 }, { bCanReview: 0 }, { iTotalReview: 0, bCanReview: 0 }],
  [listingReviews, { iTotalRate: '3' }, {}, { iTotalRate: 2, bCanReview: 1 }],
])('for $apiPrefix, updates the reviewed item after a review was deleted', async (reviews, before, reply, after) => {
  const site = mockSite()
  mockDialogs()
  site.next(`${reviews.apiPrefix}/delete_review`, { reply })
  const reviewed: Reviewed = Listing.from(before)
  const list = new ListController({ itemModel: Review, apiService: 'a/list' })
  list.addNew([4, 5].map(iReviewId => ({ iReviewId, iUserId: 1, ...flags })))
  const vm = new ReviewActions(list.items[1]!, reviews, reviewed)
  vi.spyOn(vm, 'openSheet').mockImplementation(async rows => void (await rows.at(-1)!.run()))
  await vm.onItemSetting()
  expect(reviewed).toMatchObject(after)
  expect(list.items.map(item => item.getId())).toEqual([4])
})
