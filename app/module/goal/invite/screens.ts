import type { Screen } from '@/global/screens'

export default [
  {
    path: '/goal/invite/:iGoalId',
    sample: '/goal/invite/7',
    component: () => import('./goal-invite.vue'),
    history: false,
  },
] satisfies Screen[] as Screen[]
