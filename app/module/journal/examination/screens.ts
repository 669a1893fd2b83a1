import type { Screen } from '@/global/screens'

export default [
  {
    path: '/goal/self/:iGoalId',
    sample: '/goal/self/7',
    component: () => import('./self-examination.vue'),
    history: false,
  },
] satisfies Screen[] as Screen[]
