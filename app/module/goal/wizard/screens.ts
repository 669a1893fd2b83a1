import { defineScreens } from '@/global/screens'

export default defineScreens([{ path: '/goal/add', component: () => import('./goal-add.vue'), history: false }])
