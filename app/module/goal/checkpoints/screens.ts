import type { Screen } from '@/global/screens'

export default [
  { name: 'Checkpoints', path: '/checkpoints', component: () => import('./checkpoints.vue') },
  {
    name: 'GoalJournalCheckpointDetail',
    path: '/goal/journal/checkpoint/:iJournalId',
    sample: '/goal/journal/checkpoint/501',
    component: () => import('./journal-checkpoint.vue'),
  },
] satisfies Screen[] as Screen[]
