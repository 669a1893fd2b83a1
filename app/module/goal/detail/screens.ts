import type { Screen } from '@/global/screens'

export default [
  {
    name: 'GoalMilestoneAdd',
    path: '/goal/milestone/add/:iGoalId',
    sample: '/goal/milestone/add/7',
    component: () => import('../milestone/add-milestone.vue'),
    history: false,
  },
  {
    name: 'GoalMilestoneEdit',
    path: '/goal/milestone/edit/:iGoalId/:iMilestoneId',
    sample: '/goal/milestone/edit/7/74',
    component: () => import('../milestone/edit-milestone'),
    history: false,
  },
  {
    name: 'GoalMilestoneAssign',
    path: '/goal/milestone/assign/:iGoalId/:iMilestoneId',
    sample: '/goal/milestone/assign/9/92',
    component: () => import('../milestone/assign-milestone.vue'),
    history: false,
  },
  {
    name: 'GoalMilestoneNote',
    path: '/goal/milestone/note/:iGoalId/:iMilestoneId/:iNote',
    sample: '/goal/milestone/note/7/74/0',
    component: () => import('../milestone/milestone-notes.vue'),
    history: false,
  },
  // Ids are numbers: any other word is the address of another screen.
  { name: 'GoalDetail', path: '/goal/:iGoalId(\\d+)', sample: '/goal/7', component: () => import('./goal-detail.vue') },
  {
    name: 'GoalDetailFirst',
    path: '/goal/:iGoalId(\\d+)/:fromNav',
    sample: '/goal/12/new',
    component: () => import('./goal-detail.vue'),
  },
  {
    name: 'GoalPartnerDetail',
    path: '/goal-partner/:iGoalId',
    sample: '/goal-partner/7',
    component: () => import('./goal-detail.vue'),
    props: { isPartner: true },
  },
] satisfies Screen[] as Screen[]
