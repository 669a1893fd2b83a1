import type { Screen } from '@/global/screens'
import GoalHome from './planner.vue'

export default [
  {
    name: 'GoalHome',
    path: '/goals',
    // Part of the app's first file, since every day begins here.
    component: () => Promise.resolve({ default: GoalHome }),
    history: { title: 'Goals', isRoot: true },
  },
  {
    name: 'GoalWelcomePage',
    path: '/goal/welcomes',
    component: () => import('./welcome-page.vue'),
    history: { isRoot: true },
  },
  {
    name: 'loadVideoWeeklyPage',
    path: '/goal/load-video-weekly',
    component: () => import('./video-page.vue'),
  },
] satisfies Screen[] as Screen[]
