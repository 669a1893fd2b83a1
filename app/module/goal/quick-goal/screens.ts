import type { Screen } from '@/global/screens'

const component = () => import('./quick-goal.vue')

export default [
  { name: 'GoalAddIndividual', path: '/goal/add/individual', component, history: false },
  {
    name: 'GoalAddIndividualFrist',
    path: '/goal/add/individual/first',
    component,
    props: { isFirst: true },
    history: false,
  },
  {
    name: 'GoalAddTeam',
    path: '/goal/add/team/:iTeamId',
    sample: '/goal/add/team/1',
    component,
    history: false,
  },
] satisfies Screen[] as Screen[]
