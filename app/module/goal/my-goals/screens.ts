import { defineScreens } from '@/global/screens'

export default defineScreens([{ path: '/goal/my-goals', component: () => import('./my-goals.vue') }])
