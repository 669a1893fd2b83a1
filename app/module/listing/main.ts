import { pricetagsOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'
import { listingBoard } from '@/module/topic/boards'
import { getBoardScreens } from '@/module/topic/screens'
import { listingReviews } from '@/module/review/reviews'

/** The listing that the tests open. */
const SAMPLE_ID = 801
const permission = 'vtlistings_listing.view'

const home = {
  component: () => import('./listings.vue'),
  page: 'listings',
  history: { title: 'Listings', isRoot: true },
} satisfies Partial<Screen>

const getListingRoute = (path = '') => ({
  path: `/vtlistings_listing/:id${path}`,
  sample: `/vtlistings_listing/${SAMPLE_ID}${path}`,
})
const getTabScreen = (tab: string, path?: string): Screen => ({
  ...getListingRoute(path),
  component: () => import('./listing-page.vue'),
  page: 'listing',
  permission,
  props: { tab },
})

const form = { component: () => import('./listing-form'), history: false } satisfies Partial<Screen>
const reviewForm = {
  component: () => import('@/module/review/review-form'),
  props: { kind: listingReviews },
  history: false,
} satisfies Partial<Screen>

export default definePackage({
  name: 'listing',
  feed: () => import('./feed'),
  menu: [{ label: 'Listings', icon: pricetagsOutline, address: '#/app/listings', permission }],
  screens: [
    { path: '/listings', permission, ...home },
    { path: '/listings/my', props: { isMine: true }, ...home },
    getTabScreen('info'),
    getTabScreen('activity', '/activity'),
    getTabScreen('reviews', '/reviews'),
    getTabScreen('albums', '/albums'),
    getTabScreen('videos', '/videos'),
    getTabScreen('topics', '/topics'),
    getTabScreen('about', '/aboutus'),
    ...getBoardScreens(listingBoard, { iParentId: SAMPLE_ID, iTopicId: 801004, iPostId: 801004005 }),
    { path: '/listings/add', ...form },
    { ...getListingRoute('/edit'), ...form },
    { ...getListingRoute('/add_review'), ...reviewForm },
    {
      path: '/vtlistings_listing/edit_review/:iReviewId',
      sample: '/vtlistings_listing/edit_review/801001',
      ...reviewForm,
    },
    { ...getListingRoute('/transfer'), component: () => import('./transfer-form'), history: false },
    { ...getListingRoute('/add_photo'), component: () => import('./add-photos.vue'), history: false },
    { ...getListingRoute('/add_video'), component: () => import('./add-videos.vue'), history: false },
  ],
})
