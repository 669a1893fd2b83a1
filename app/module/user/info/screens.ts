import { defineScreens } from '@/global/screens'
import { policies } from './policies'

const importPolicyPage = () => import('./policy-page.vue')

export default defineScreens([
  { path: '/invite', component: () => import('./invite-friends'), history: false },
  { path: '/feedback', component: () => import('./send-feedback.vue') },
  { path: '/privacy', component: importPolicyPage, props: policies.privacy, signedOut: true },
  { path: '/term-service', component: importPolicyPage, props: policies.terms, signedOut: true },
])
