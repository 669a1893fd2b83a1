import { defineScreens } from '@/global/screens'

export default defineScreens([
  // Only digits, because words such as "add" are addresses of other screens.
  { path: '/goal/:iGoalId(\\d+)', sample: '/goal/7', component: () => import('./goal-page.vue') },
  {
    path: '/goal/:iGoalId(\\d+)/:fromNav',
    sample: '/goal/12/new',
    component: () => import('./goal-page.vue'),
  },
  {
    path: '/goal-partner/:iGoalId',
    sample: '/goal-partner/7',
    component: () => import('./goal-page.vue'),
    props: { isPartner: true },
  },
])
