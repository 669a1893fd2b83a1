import type { Screen } from '@/global/screens'

const roadMap = () => import('./road-map.vue')

export default [
  { name: 'Roadmaps', path: '/roadmaps', component: roadMap },
  { name: 'RoadmapsType', path: '/roadmaps/:type', sample: '/roadmaps/affirmations', component: roadMap },
  { name: 'AffirmationsIdeas', path: '/affirmations-ideas', component: () => import('./affirmation-ideas.vue') },
] satisfies Screen[] as Screen[]
