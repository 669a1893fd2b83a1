import type { Screen } from '@/global/screens'

export default [{ path: '/goal/my-goals', component: () => import('./my-goals.vue') }] satisfies Screen[] as Screen[]
