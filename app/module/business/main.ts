import { storefrontOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'
import { businessBoard } from '@/module/topic/boards'
import { getBoardScreens } from '@/module/topic/screens'
import { businessReviews } from '@/module/review/reviews'
import { tabs, type View } from './directory/views'

/** The business page that the tests open. */
const SAMPLE_ID = 71
const overview = {
  component: () => import('./business-page.vue'),
  page: 'business',
  props: { tab: 'overview' },
} satisfies Partial<Screen>

/** Another tab of the same page. `path` is the last part of its address, and mostly also the tab's id. */
const getTabScreen = (path: string, tab = path): Screen => ({
  ...overview,
  path: `/vtbusinesspages/business/:id/${path}`,
  sample: `/vtbusinesspages/business/${SAMPLE_ID}/${path}`,
  props: { tab },
})
const home = {
  page: 'businesses',
  permission: 'vtbusinesspages_business.view',
  history: { title: 'Businesses', isRoot: true },
} satisfies Partial<Screen>

const getListScreen = (pathEnd: string, sView: View): Screen => ({
  path: `/vtbusinesspages${pathEnd}`,
  component: () => import('./directory/businesses.vue'),
  props: { sView },
  ...home,
})

const reviewForm = {
  component: () => import('@/module/review/review-form'),
  props: { kind: businessReviews },
  history: false,
} satisfies Partial<Screen>

const form = { component: () => import('./edit/business-form'), history: false } satisfies Partial<Screen>

const getPlaylistScreen = (type: string, sampleId: number): Screen => ({
  path: `/vtbusinesspages/${type}/:iAlbumId`,
  sample: `/vtbusinesspages/${type}/${sampleId}`,
  component: () => import('@/module/music/playlist/playlist-page.vue'),
})

export default definePackage({
  name: 'business',
  feed: () => import('./feed'),
  menu: [
    {
      label: 'Business Pages',
      icon: storefrontOutline,
      address: '#/app/vtbusinesspages',
      permission: home.permission,
    },
  ],
  screens: [
    getListScreen('', 'all'),
    getListScreen('/my', 'my'),
    getListScreen('/claim', 'my_claiming'),
    getListScreen('/favourite', 'my_favourite'),
    getListScreen('/follow', 'my_following'),
    {
      path: '/vtbusinesspages/faqs',
      component: () => import('@/global/ui/page/faq-page.vue'),
      props: { title: 'Business Pages', api: 'vtbusinesspages/fetch_faqs', tabs },
      ...home,
    },
    {
      path: '/vtbusinesspages/business/:id',
      // The address that `Business.getUrl` returns. Posts and resumes link to it.
      alias: '/vtbusinesspages_business/:id',
      sample: `/vtbusinesspages/business/${SAMPLE_ID}`,
      ...overview,
    },
    getTabScreen('activity'),
    getTabScreen('reviews'),
    {
      path: '/vtbusinesspages/business/:id/reviews/add',
      sample: `/vtbusinesspages/business/${SAMPLE_ID}/reviews/add`,
      ...reviewForm,
    },
    {
      path: '/vtbusinesspages/review/:iReviewId/edit',
      sample: '/vtbusinesspages/review/71001/edit',
      ...reviewForm,
    },
    getTabScreen('members'),
    getTabScreen('followers'),
    getTabScreen('photos'),
    getTabScreen('videos'),
    getTabScreen('discussions', 'topics'),
    getTabScreen('events'),
    getTabScreen('music'),
    getTabScreen('vtmusic_song', 'song'),
    getTabScreen('vtmusic_album', 'album'),
    {
      path: '/vtbusinesspages/add',
      component: () => import('./edit/choose-package'),
      history: false,
    },
    {
      path: '/vtbusinesspages/add/:sPurpose/:iPackageId',
      sample: '/vtbusinesspages/add/personal/1',
      ...form,
    },
    {
      path: '/vtbusinesspages/edit/:iBusinessId',
      sample: '/vtbusinesspages/edit/72',
      ...form,
    },
    {
      path: '/vtbusinesspages/edit/:iBusinessId/cover',
      sample: '/vtbusinesspages/edit/72/cover',
      component: () => import('./edit/edit-covers'),
      history: false,
    },
    getPlaylistScreen('music_playlist', 1),
    getPlaylistScreen('songloft_album', 2),
    {
      path: '/vtbusinesspages/business/:id/upload_photo',
      sample: `/vtbusinesspages/business/${SAMPLE_ID}/upload_photo`,
      component: () => import('./edit/add-photos'),
      history: false,
    },
    ...getBoardScreens(businessBoard, { iParentId: SAMPLE_ID, iTopicId: 71004, iPostId: 71004005 }),
  ],
})
