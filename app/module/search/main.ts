import { definePackage } from '@/global/screens'

export default definePackage({
  name: 'search',
  screens: [
    {
      path: '/search/:sSearch?',
      sample: '/search/run',
      component: () => import('./search.vue'),
      history: { title: 'Search', isRoot: true },
    },
  ],
})
