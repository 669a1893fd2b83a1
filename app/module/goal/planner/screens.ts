import type { Screen } from '@/global/screens'

export default [
  {
    name: 'GoalHome',
    path: '/goals',
    component: () => import('./goal-home.vue'),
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
