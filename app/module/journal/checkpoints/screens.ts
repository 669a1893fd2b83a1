import type { Screen } from '@/global/screens'

export default [
  { path: '/checkpoints', component: () => import('./checkpoints.vue') },
  {
    path: '/goal/journal/checkpoint/:iJournalId',
    sample: '/goal/journal/checkpoint/501',
    component: () => import('./journal-checkpoint.vue'),
  },
] satisfies Screen[] as Screen[]
