import { defineScreens } from '@/global/screens'

export default defineScreens([
  {
    path: '/goal/invite/:iGoalId',
    sample: '/goal/invite/7',
    component: () => import('./goal-invite.vue'),
    history: false,
  },
])
