import { defineScreens } from '@/global/screens'
import GoalHome from './planner.vue'

export default defineScreens([
  {
    path: '/goals',
    // Part of the app's first file, since every day begins here.
    component: () => Promise.resolve({ default: GoalHome }),
    history: { title: 'Goals', isRoot: true },
  },
  {
    path: '/goal/welcomes',
    component: () => import('./welcome-page.vue'),
    history: { isRoot: true },
  },
  {
    path: '/goal/load-video-weekly',
    component: () => import('./video-page.vue'),
  },
])
