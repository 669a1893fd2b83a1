import { defineScreens } from '@/global/screens'
import PlannerScreen from './planner.vue'

export default defineScreens([
  {
    path: '/goals',
    // Loaded with the app's first file and not on demand, because it's the screen on which the app opens.
    component: () => Promise.resolve({ default: PlannerScreen }),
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
