import { defineScreens } from '@/global/screens'

export default defineScreens([
  {
    path: '/goal/self/:iGoalId',
    sample: '/goal/self/7',
    component: () => import('./self-examination.vue'),
    history: false,
  },
])
