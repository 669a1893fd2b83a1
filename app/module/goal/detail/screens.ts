import { defineScreens } from '@/global/screens'

export default defineScreens([
  // Ids are numbers: any other word is the address of another screen.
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
