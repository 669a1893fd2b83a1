import { defineScreens } from '@/global/screens'

export default defineScreens([{ path: '/goal/my-goal-progress', component: () => import('./my-progress.vue') }])
