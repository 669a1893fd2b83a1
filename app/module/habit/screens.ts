import { defineScreens } from '@/global/screens'

export default defineScreens([
  { path: '/goal/habits', component: () => import('./habits.vue'), history: { title: 'Habits' } },
  { path: '/goal/habit/add', component: () => import('./add-habit'), history: false },
])
