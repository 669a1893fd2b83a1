import type { Screen } from '@/global/screens'

const roadMap = () => import('./road-map.vue')

export default [
  { name: 'Roadmaps', path: '/roadmaps', component: roadMap },
  { name: 'RoadmapsType', path: '/roadmaps/:type', sample: '/roadmaps/affirmations', component: roadMap },
  { name: 'AffirmationsIdeas', path: '/affirmations-ideas', component: () => import('./affirmation-ideas.vue') },
  { name: 'Checkpoints', path: '/checkpoints', component: () => import('../checkpoints/checkpoints.vue') },
  {
    name: 'GoalJournalCheckpointDetail',
    path: '/goal/journal/checkpoint/:iJournalId',
    sample: '/goal/journal/checkpoint/501',
    component: () => import('../checkpoints/journal-checkpoint.vue'),
  },
] satisfies Screen[] as Screen[]
