import type { Screen } from '@/global/screens'

export default [
  { name: 'GoalMyGoal', path: '/goal/my-goals', component: () => import('./my-goals.vue') },
] satisfies Screen[] as Screen[]
