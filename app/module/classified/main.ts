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
    { name: 'classifieds', path: '/classifieds', ...home },
    { name: 'classifiedsadd', path: '/classifieds/add', ...form },
    { name: 'classifiedsmy', path: '/classifieds/my', props: { view: 'my' }, ...home },
    { name: 'classifiedsview', path: '/classifieds/:view', sample: '/classifieds/friends', ...home },
    {
      name: 'classifiedid',
      path: '/classified/:id',
      sample: '/classified/1201',
      component: () => import('./classified-page.vue'),
    },
    {
      name: 'classifiedidphotos',
      path: '/classified/:id/photos',
      sample: '/classified/1201/photos',
      component: () => import('./classified-photos.vue'),
    },
    {
      name: 'classifiedidaddphotos',
      path: '/classified/:id/add-photos',
      sample: '/classified/1202/add-photos',
      component: () => import('./add-photos'),
      history: false,
    },
    { name: 'classifiedidedit', path: '/classified/:id/edit', sample: '/classified/1202/edit', ...form },
  ],
})
