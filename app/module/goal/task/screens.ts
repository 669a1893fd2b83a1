import { defineScreens } from '@/global/screens'

export default defineScreens([
  {
    path: '/goal/milestone/add/:iGoalId',
    sample: '/goal/milestone/add/7',
    component: () => import('./add-task'),
    history: false,
  },
  {
    path: '/goal/milestone/edit/:iGoalId/:iMilestoneId',
    sample: '/goal/milestone/edit/7/74',
    component: () => import('./edit-task'),
    history: false,
  },
  {
    path: '/goal/milestone/assign/:iGoalId/:iMilestoneId',
    sample: '/goal/milestone/assign/9/92',
    component: () => import('./assign-task.vue'),
    history: false,
  },
  {
    path: '/goal/milestone/note/:iGoalId/:iMilestoneId/:iNote',
    sample: '/goal/milestone/note/7/74/0',
    component: () => import('./task-notes.vue'),
  },
])
