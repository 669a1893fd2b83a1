import type { Screen } from '@/global/screens'

export default [
  {
    // Without a member it's about whoever is signed in.
    path: '/goal/community/:iUserId([^/]*)',
    sample: '/goal/community/1',
    component: () => import('./community.vue'),
  },
] satisfies Screen[] as Screen[]
