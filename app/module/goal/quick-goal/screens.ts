import { defineScreens } from '@/global/screens'

const component = () => import('./quick-goal.vue')

export default defineScreens([
  { path: '/goal/add/individual', component, history: false },
  {
    path: '/goal/add/individual/first',
    component,
    props: { isFirst: true },
    history: false,
  },
  {
    path: '/goal/add/team/:iTeamId',
    sample: '/goal/add/team/1',
    component,
    history: false,
  },
])
