import type { Screen } from '@/global/screens'

export default [
  {
    name: 'GoalSelfExamination',
    path: '/goal/self/:iGoalId',
    sample: '/goal/self/7',
    component: () => import('./self-examination.vue'),
    history: false,
  },
] satisfies Screen[] as Screen[]
