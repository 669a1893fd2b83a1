import { definePackage } from '@/global/screens'
import edit from './edit/screens'
import people from './people/screens'

export default definePackage({
  name: 'user',
  screens: [
    {
      name: 'login',
      path: '/login',
      component: () => import('./entry/entry-screen.vue'),
      history: { isRoot: true },
      signedOut: true,
    },
    {
      name: 'signupWelcome',
      path: '/signup/welcome',
      component: () => import('./entry/welcome-slides.vue'),
      history: false,
      signedOut: true,
    },
    {
      name: 'forgotPassword',
      path: '/forgot-password',
      component: () => import('./entry/forgot-password.vue'),
      history: false,
      signedOut: true,
    },
    {
      name: 'signup',
      path: '/signup',
      component: () => import('./entry/signup-screen.vue'),
      history: false,
      signedOut: true,
    },
    {
      name: 'signupPromoter',
      path: '/signup/:sHashTrack',
      component: () => import('./entry/signup-screen.vue'),
      history: false,
      signedOut: true,
    },
    {
      name: 'signupPartner',
      path: '/signup-partner/:sHashInvitePartner',
      component: () => import('./entry/signup-screen.vue'),
      history: false,
      signedOut: true,
    },
    {
      name: 'signupWelcomeFirst',
      path: '/signup-welcome',
      component: () => import('./entry/signup-screen.vue'),
      props: { intro: true },
      history: { isRoot: true },
      signedOut: true,
    },
    {
      name: 'signin',
      path: '/signin',
      component: () => import('./entry/signin-screen.vue'),
      history: false,
      signedOut: true,
    },
    // Stands before the profile, whose address would fit as well.
    {
      name: 'userLandingPage',
      path: '/user/landing',
      component: () => import('./entry/landing-page.vue'),
    },
    ...edit,
    ...people,
  ],
})
