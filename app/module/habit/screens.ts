import type { Screen } from '@/global/screens'

export default [
  { path: '/goal/habits', component: () => import('./habits.vue'), history: { title: 'Habits' } },
  { path: '/goal/habit/add', component: () => import('./new-habit'), history: false },
] satisfies Screen[] as Screen[]
