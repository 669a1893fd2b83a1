import { defineScreens } from '@/global/screens'
import { policies } from './policies'

const policy = () => import('./policy-page.vue')

export default defineScreens([
  { path: '/invite', component: () => import('./invite-friends'), history: false },
  { path: '/feedback', component: () => import('./send-feedback.vue') },
  {
    path: '/privacy',
    component: policy,
    props: policies.privacy,
    signedOut: true,
  },
  {
    path: '/term-service',
    component: policy,
    props: policies.terms,
    signedOut: true,
  },
])
