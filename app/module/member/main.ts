import { definePackage } from '@/global/screens'

export default definePackage({
  name: 'member',
  screens: [
    {
      name: 'memberBrowse',
      path: '/members',
      component: () => import('./member-browse.vue'),
      history: { title: 'Members', isRoot: true },
    },
  ],
})
