import { defineScreens } from '@/global/screens'

const importRoadMap = () => import('./team-road-map.vue')

export default defineScreens([
  {
    path: '/team_goal_roadmap/:iId',
    sample: '/team_goal_roadmap/1',
    component: importRoadMap,
    props: { kind: 'business' },
  },
  {
    path: '/team_goal_roadmap_sport/:iId',
    sample: '/team_goal_roadmap_sport/2',
    component: importRoadMap,
    props: { kind: 'sports' },
  },
  {
    path: '/roadmap/:iId',
    sample: '/roadmap/602',
    component: () => import('./document-page.vue'),
  },
])
