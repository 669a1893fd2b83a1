import { defineScreens } from '@/global/screens'

const importPlansPage = () => import('./plans.vue')

export default defineScreens([
  { path: '/goal/adopt-plan', component: importPlansPage },
  { path: '/adopt-goal-type/:sType', sample: '/adopt-goal-type/group', component: importPlansPage },
  {
    path: '/goal/goal-adopt-choose-plan/:iGoalId/:iCategoryId',
    sample: '/goal/goal-adopt-choose-plan/503/1',
    component: () => import('./choose-plan.vue'),
  },
  {
    path: '/goal/goal-adopt-create-team/:iGoalId/:iCategoryId',
    sample: '/goal/goal-adopt-create-team/504/1',
    component: () => import('./adopt-for-team'),
    history: false,
  },
])
