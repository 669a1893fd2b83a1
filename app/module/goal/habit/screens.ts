import type { Screen } from '@/global/screens'

export default [
  { name: 'GoalHabit', path: '/goal/habits', component: () => import('./habits.vue'), history: { title: 'Habits' } },
  { name: 'GoalHabitAdd', path: '/goal/habit/add', component: () => import('./new-habit'), history: false },
] satisfies Screen[] as Screen[]
