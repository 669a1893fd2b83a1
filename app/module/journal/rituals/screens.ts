import type { Screen } from '@/global/screens'

const roadMap = () => import('./road-map.vue')

export default [
  { path: '/roadmaps', component: roadMap },
  { path: '/roadmaps/:type', sample: '/roadmaps/affirmations', component: roadMap },
  { path: '/affirmations-ideas', component: () => import('./affirmation-ideas.vue') },
] satisfies Screen[] as Screen[]
