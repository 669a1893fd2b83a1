import { defineScreens } from '@/global/screens'

export default defineScreens([
  {
    // The id may be empty, which means the signed-in member.
    path: '/goal/community/:iUserId([^/]*)',
    sample: '/goal/community/1',
    component: () => import('./community.vue'),
  },
])
