import type { Screen } from '@/global/screens'

export default [
  // The site's spelling of "focus".
  { path: '/goal/my-goal-forcus', component: () => import('./this-week.vue') },
] satisfies Screen[] as Screen[]
