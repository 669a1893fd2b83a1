import { defineScreens } from '@/global/screens'

export default defineScreens([
  {
    // Without a member it's about whoever is signed in.
    path: '/goal/community/:iUserId([^/]*)',
    sample: '/goal/community/1',
    component: () => import('./community.vue'),
  },
])
