import { defineScreens } from '@/global/screens'

export default defineScreens([
  {
    path: '/goal/edit/summary/:iGoalId',
    sample: '/goal/edit/summary/7',
    component: () => import('./edit-summary'),
    history: false,
  },
  {
    path: '/goal/edit/photo/:iGoalId',
    sample: '/goal/edit/photo/7',
    component: () => import('./edit-photo.vue'),
    history: false,
  },
  {
    path: '/goal/edit/date/:iGoalId',
    sample: '/goal/edit/date/7',
    component: () => import('./edit-date'),
    history: false,
  },
  {
    path: '/goal_edit_notification/:iGoalId',
    sample: '/goal_edit_notification/11',
    component: () => import('./edit-notification'),
    history: false,
  },
])
