import type { Screen } from '@/global/screens'

export default [
  {
    name: 'GoalMilestoneAdd',
    path: '/goal/milestone/add/:iGoalId',
    component: () => import('./goal-milestone-add.vue'),
    history: false,
  },
  {
    name: 'GoalMilestoneEdit',
    path: '/goal/milestone/edit/:iGoalId/:iMilestoneId',
    component: () => import('./goal-milestone-edit.vue'),
    history: false,
  },
  {
    name: 'GoalMilestoneAssign',
    path: '/goal/milestone/assign/:iGoalId/:iMilestoneId',
    component: () => import('./goal-milestone-assign.vue'),
    history: false,
  },
  {
    name: 'GoalMilestoneNote',
    path: '/goal/milestone/note/:iGoalId/:iMilestoneId/:iNote',
    component: () => import('./goal-milestone-note.vue'),
    history: false,
  },
  // Ids are numbers: any other word is the address of another screen.
  { name: 'GoalDetail', path: '/goal/:iGoalId(\\d+)', component: () => import('./goal-detail.vue') },
  { name: 'GoalDetailFirst', path: '/goal/:iGoalId(\\d+)/:fromNav', component: () => import('./goal-detail.vue') },
  {
    name: 'GoalPartnerDetail',
    path: '/goal-partner/:iGoalId',
    component: () => import('./goal-detail.vue'),
    props: { isPartner: true },
  },
] satisfies Screen[] as Screen[]
