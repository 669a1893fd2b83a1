import type { Screen } from '@/global/screens'

const policy = () => import('./policy-page.vue')

export default [
  { name: 'userInvite', path: '/invite', component: () => import('./invite-friends') },
  { name: 'userSendFeedback', path: '/feedback', component: () => import('./send-feedback.vue') },
  {
    name: 'userPrivacy',
    path: '/privacy',
    component: policy,
    props: { title: 'Privacy', api: 'goal/privacyPolicy' },
    signedOut: true,
  },
  {
    name: 'userTermService',
    path: '/term-service',
    component: policy,
    props: { title: 'Terms of Service', api: 'goal/termOfService' },
    signedOut: true,
  },
] satisfies Screen[] as Screen[]
