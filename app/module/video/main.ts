import { videocamOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'

const importVideosPage = () => import('./videos.vue')
const importAddForm = () => import('./edit/add-video')
const importVideoPage = () => import('./video-page.vue')

const home = {
  permission: 'video.view',
  history: { title: 'Videos', isRoot: true },
  page: 'videos',
} satisfies Partial<Screen>

export default definePackage({
  name: 'video',
  feed: () => import('./feed'),
  message: () => import('./message'),
  menu: [{ label: 'Videos', icon: videocamOutline, address: '#/app/videos', permission: 'video.view' }],
  screens: [
    { path: '/videos', component: importVideosPage, ...home },
    { path: '/videos/my', component: importVideosPage, props: { isMine: true }, ...home },
    { path: '/videos/add', component: importAddForm, permission: 'video.create', history: false },
    {
      path: '/videos/add/:sParentType/:iParentId',
      sample: '/videos/add/vtlistings_listing/7',
      component: importAddForm,
      permission: 'video.create',
      history: false,
    },
    {
      path: '/videos/edit/:iVideoId',
      sample: '/videos/edit/702',
      component: () => import('./edit/edit-video'),
      permission: 'video.edit',
      history: false,
    },
    {
      path: '/video/:iVideoId',
      alias: '/vtvideo/:iVideoId',
      sample: '/video/701',
      component: importVideoPage,
      permission: 'video.view',
    },
  ],
})
