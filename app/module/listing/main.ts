import { pricetagsOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'
import { listingBoard } from '@/module/topic/boards'
import { getBoardScreens } from '@/module/topic/screens'
import { listingReviews } from '@/module/review/reviews'

const ID = 801
const permission = 'vtlistings_listing.view'

const home = {
  component: () => import('./listings.vue'),
  page: 'listings',
  history: { title: 'Listings', isRoot: true },
} satisfies Partial<Screen>

/** A screen of one listing, by the last part of its address. */
const about = (path = '') => ({
  path: `/vtlistings_listing/:id${path}`,
  sample: `/vtlistings_listing/${ID}${path}`,
})
const getTab = (name: string, tab: string, path?: string): Screen => ({
  name,
  ...about(path),
  component: () => import('./listing-page.vue'),
  page: 'listing',
  permission,
  props: { tab },
})

const form = { component: () => import('./listing-form'), history: false } satisfies Partial<Screen>
const reviewForm = {
  component: () => import('@/module/review/review-form'),
  props: { reviews: listingReviews },
  history: false,
} satisfies Partial<Screen>

export default definePackage({
  name: 'listing',
  feed: () => import('./feed'),
  menu: [{ label: 'Listings', icon: pricetagsOutline, address: '#/app/listings', permission }],
  screens: [
    { name: 'vtlistingBrowseListing', path: '/listings', permission, ...home },
    { name: 'vtlistingMyListing', path: '/listings/my', props: { isMine: true }, ...home },
    getTab('vtlistingDetailInfo', 'info'),
    getTab('vtlistingDetailActivity', 'activity', '/activity'),
    getTab('vtlistingDetailReview', 'reviews', '/reviews'),
    getTab('vtlistingDetailAlbum', 'albums', '/albums'),
    getTab('vtlistingDetailVideo', 'videos', '/videos'),
    getTab('vtlistingDetailDiscussion', 'topics', '/topics'),
    getTab('vtlistingDetailAboutUs', 'about', '/aboutus'),
    ...getBoardScreens(listingBoard, { iParentId: ID, iTopicId: ID * 1000 + 4, iPostId: (ID * 1000 + 4) * 1000 + 5 }),
    { name: 'vtlistingAdd', path: '/listings/add', ...form },
    { name: 'vtlistingEdit', ...about('/edit'), ...form },
    { name: 'vtlistingAddReview', ...about('/add_review'), ...reviewForm },
    {
      name: 'vtlistingEditReview',
      path: '/vtlistings_listing/edit_review/:iReviewId',
      sample: '/vtlistings_listing/edit_review/801001',
      ...reviewForm,
    },
    { name: 'vtlistingTransfer', ...about('/transfer'), component: () => import('./transfer'), history: false },
    { name: 'vtlistingAddPhoto', ...about('/add_photo'), component: () => import('./add-photos.vue'), history: false },
    { name: 'vtlistingAddVideo', ...about('/add_video'), component: () => import('./add-videos.vue'), history: false },
  ],
})
