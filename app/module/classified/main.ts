import { megaphoneOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'

const home = {
  component: () => import('./classifieds.vue'),
  page: 'classifieds',
  permission: 'classified.view',
  history: { title: 'Classifieds', isRoot: true },
} satisfies Partial<Screen>

const form = { component: () => import('./classified-form'), history: false } satisfies Partial<Screen>

export default definePackage({
  name: 'classified',
  feed: () => import('./feed'),
  menu: [{ label: 'Classifieds', icon: megaphoneOutline, address: '#/app/classifieds', permission: 'classified.view' }],
  screens: [
    { path: '/classifieds', ...home },
    { path: '/classifieds/add', ...form },
    { path: '/classifieds/my', props: { view: 'my' }, ...home },
    { path: '/classifieds/:view', sample: '/classifieds/friends', ...home },
    {
      path: '/classified/:id',
      sample: '/classified/1201',
      component: () => import('./classified-page.vue'),
    },
    {
      path: '/classified/:id/photos',
      sample: '/classified/1201/photos',
      component: () => import('./classified-photos.vue'),
    },
    {
      path: '/classified/:id/add-photos',
      sample: '/classified/1202/add-photos',
      component: () => import('./add-photos'),
      history: false,
    },
    { path: '/classified/:id/edit', sample: '/classified/1202/edit', ...form },
  ],
})
