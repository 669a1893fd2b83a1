import { defineScreens } from '@/global/screens'

export default defineScreens([
  { path: '/goal/add/new-team', component: () => import('./add-team'), history: false },
  {
    path: '/team_goal/:iId',
    sample: '/team_goal/1',
    component: () => import('./team-goals.vue'),
  },
  {
    path: '/team_goal_focus/:iId',
    sample: '/team_goal_focus/1',
    component: () => import('./team-tasks.vue'),
  },
  {
    path: '/team_goal_progress/:iId',
    sample: '/team_goal_progress/1',
    component: () => import('./team-progress.vue'),
  },
  {
    path: '/team_goal_recent/:iId',
    sample: '/team_goal_recent/1',
    component: () => import('./team-activity.vue'),
  },
  {
    path: '/team_goal_members/:iId',
    sample: '/team_goal_members/1',
    component: () => import('./team-members.vue'),
  },
  {
    path: '/team_goal_invite/:iId',
    sample: '/team_goal_invite/1',
    component: () => import('./invite-members.vue'),
  },
  {
    path: '/team_goal_current_member/:iId',
    sample: '/team_goal_current_member/1',
    component: () => import('./invited-members.vue'),
  },
  {
    path: '/goal_visibility/:iGoalId',
    sample: '/goal_visibility/9',
    component: () => import('./edit-visibility'),
    history: false,
  },
])
