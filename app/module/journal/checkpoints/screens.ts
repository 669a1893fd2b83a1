import { defineScreens } from '@/global/screens'

export default defineScreens([
  { path: '/checkpoints', component: () => import('./checkpoints.vue') },
  {
    path: '/goal/journal/checkpoint/:iJournalId',
    sample: '/goal/journal/checkpoint/501',
    component: () => import('./journal-checkpoint.vue'),
  },
])
