import { defineScreens } from '@/global/screens'

export default defineScreens([
  // The site's spelling of "focus".
  { path: '/goal/my-goal-forcus', component: () => import('./this-week.vue') },
])
