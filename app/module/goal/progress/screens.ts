import type { Screen } from '@/global/screens'

export default [
  { path: '/goal/my-goal-progress', component: () => import('./my-progress.vue') },
] satisfies Screen[] as Screen[]
