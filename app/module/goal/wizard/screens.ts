import type { Screen } from '@/global/screens'

export default [
  { path: '/goal/add', component: () => import('./goal-add.vue'), history: false },
] satisfies Screen[] as Screen[]
