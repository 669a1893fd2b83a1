import { definePackage } from '@/global/screens'

export default definePackage({
  name: 'core',
  screens: [
    {
      name: 'PrivatePage',
      path: '/core/private-page',
      component: () => import('./private-page.vue'),
      history: false,
    },
  ],
})
