import { defineScreens } from '@/global/screens'

const importQuickGoalForm = () => import('./quick-goal.vue')

export default defineScreens([
  { path: '/goal/add/individual', component: importQuickGoalForm, history: false },
  {
    path: '/goal/add/individual/first',
    component: importQuickGoalForm,
    props: { isFirst: true },
    history: false,
  },
  {
    path: '/goal/add/team/:iTeamId',
    sample: '/goal/add/team/1',
    component: importQuickGoalForm,
    history: false,
  },
])
