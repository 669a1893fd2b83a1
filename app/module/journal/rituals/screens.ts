import { defineScreens } from '@/global/screens'

const importRoadMap = () => import('./road-map.vue')

export default defineScreens([
  { path: '/roadmaps', component: importRoadMap },
  { path: '/roadmaps/:type', sample: '/roadmaps/affirmations', component: importRoadMap },
  { path: '/affirmations-ideas', component: () => import('./affirmation-ideas.vue') },
])
