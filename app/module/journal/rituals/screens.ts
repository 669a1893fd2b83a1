import { defineScreens } from '@/global/screens'

const roadMap = () => import('./road-map.vue')

export default defineScreens([
  { path: '/roadmaps', component: roadMap },
  { path: '/roadmaps/:type', sample: '/roadmaps/affirmations', component: roadMap },
  { path: '/affirmations-ideas', component: () => import('./affirmation-ideas.vue') },
])
