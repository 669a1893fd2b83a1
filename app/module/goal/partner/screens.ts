import { defineScreens } from '@/global/screens'

export default defineScreens([
  {
    path: '/goal/invite-partner/:iGoalId',
    sample: '/goal/invite-partner/7',
    component: () => import('./invite-partner.vue'),
    history: false,
  },
  { path: '/goal/partner-goals', component: () => import('./partner-goals.vue') },
  {
    path: '/goal-user-partner/:iUserId',
    sample: '/goal-user-partner/2',
    component: () => import('./user-partner.vue'),
  },
])
