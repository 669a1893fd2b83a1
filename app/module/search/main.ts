import { definePackage } from '@/global/screens'

export default definePackage({
  name: 'search',
  screens: [
    {
      name: 'searchBrowse',
      path: '/search/:sSearch?',
      sample: '/search/run',
      component: () => import('./search-browse.vue'),
      history: { title: 'Search', isRoot: true },
    },
  ],
})
