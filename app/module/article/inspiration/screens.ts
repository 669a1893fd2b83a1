import { defineScreens } from '@/global/screens'

export default defineScreens([
  { path: '/goal/insights', component: () => import('./inspiration.vue') },
  {
    path: '/goal/get-channel-list/:iChannelId',
    sample: '/goal/get-channel-list/101',
    component: () => import('./topic-page.vue'),
  },
])
