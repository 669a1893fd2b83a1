import { defineScreens, type Screen } from '@/global/screens'

/** A screen before the sign-in: it opens without a session, ends an open one, and usually isn't added to the history. */
const getSignedOutScreen = (path: string, component: Screen['component'], more?: Partial<Screen>): Screen => ({
  path,
  component,
  history: false,
  signedOut: true,
  endsSession: true,
  ...more,
})

const importSignupPage = () => import('./signup-page.vue')

export default defineScreens([
  getSignedOutScreen('/login', () => import('./entry-page.vue'), { history: { isRoot: true } }),
  getSignedOutScreen('/signup/welcome', () => import('./welcome-slides.vue')),
  getSignedOutScreen('/forgot-password', () => import('./forgot-password-form')),
  getSignedOutScreen('/signup', importSignupPage),
  getSignedOutScreen('/signup/:sHashTrack', importSignupPage, { sample: '/signup/a-code', invites: true }),
  getSignedOutScreen('/signup-partner/:sHashInvitePartner', importSignupPage, {
    sample: '/signup-partner/a-code',
    invites: true,
  }),
  getSignedOutScreen('/signup-welcome', importSignupPage, { props: { intro: true }, history: { isRoot: true } }),
  // In the history, so that the phone's back key also leads here from the form for a forgotten password.
  getSignedOutScreen('/signin', () => import('./signin-page.vue'), { history: {} }),
  { path: '/user/landing', component: () => import('./landing-page.vue') },
])
