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
const getTab = (tab: string, path?: string): Screen => ({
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
    { path: '/listings', permission, ...home },
    { path: '/listings/my', props: { isMine: true }, ...home },
    getTab('info'),
    getTab('activity', '/activity'),
    getTab('reviews', '/reviews'),
    getTab('albums', '/albums'),
    getTab('videos', '/videos'),
    getTab('topics', '/topics'),
    getTab('about', '/aboutus'),
    ...getBoardScreens(listingBoard, { iParentId: ID, iTopicId: ID * 1000 + 4, iPostId: (ID * 1000 + 4) * 1000 + 5 }),
    { path: '/listings/add', ...form },
    { ...about('/edit'), ...form },
    { ...about('/add_review'), ...reviewForm },
    {
      path: '/vtlistings_listing/edit_review/:iReviewId',
      sample: '/vtlistings_listing/edit_review/801001',
      ...reviewForm,
    },
    { ...about('/transfer'), component: () => import('./transfer'), history: false },
    { ...about('/add_photo'), component: () => import('./add-photos.vue'), history: false },
    { ...about('/add_video'), component: () => import('./add-videos.vue'), history: false },
  ],
})
