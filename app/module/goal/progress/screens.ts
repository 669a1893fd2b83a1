import type { Screen } from '@/global/screens'

export default [
  { name: 'GoalProgressGoal', path: '/goal/my-goal-progress', component: () => import('./my-progress.vue') },
] satisfies Screen[] as Screen[]
