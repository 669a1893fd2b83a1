import type { Screen } from '@/global/screens'
import { policies } from './policies'

const policy = () => import('./policy-page.vue')

export default [
  { name: 'userInvite', path: '/invite', component: () => import('./invite-friends'), history: false },
  { name: 'userSendFeedback', path: '/feedback', component: () => import('./send-feedback.vue') },
  {
    name: 'userPrivacy',
    path: '/privacy',
    component: policy,
    props: policies.privacy,
    signedOut: true,
  },
  {
    name: 'userTermService',
    path: '/term-service',
    component: policy,
    props: policies.terms,
    signedOut: true,
  },
] satisfies Screen[] as Screen[]
