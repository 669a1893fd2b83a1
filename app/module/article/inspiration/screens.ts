import type { Screen } from '@/global/screens'

export default [
  { path: '/goal/insights', component: () => import('./inspiration.vue') },
  {
    path: '/goal/get-channel-list/:iChannelId',
    sample: '/goal/get-channel-list/101',
    component: () => import('./topic-page.vue'),
  },
] satisfies Screen[] as Screen[]
