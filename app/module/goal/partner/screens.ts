import type { Screen } from '@/global/screens'

export default [
  {
    name: 'GoalInvitePartner',
    path: '/goal/invite-partner/:iGoalId',
    sample: '/goal/invite-partner/7',
    component: () => import('./invite-partner.vue'),
    history: false,
  },
  { name: 'SuccessPartnerGoal', path: '/goal/partner-goals', component: () => import('./partner-goals.vue') },
  {
    name: 'GoalUserPartner',
    path: '/goal-user-partner/:iUserId',
    sample: '/goal-user-partner/2',
    component: () => import('./user-partner.vue'),
  },
] satisfies Screen[] as Screen[]
