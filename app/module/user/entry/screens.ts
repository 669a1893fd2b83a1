import type { Screen } from '@/global/screens'

/** Everything before the sign-in opens without a session and ends the one there is; no way back leads there. */
const entry = (name: string, path: string, component: Screen['component'], more?: Partial<Screen>): Screen => ({
  name,
  path,
  component,
  history: false,
  signedOut: true,
  endsSession: true,
  ...more,
})

const signup = () => import('./signup-page.vue')

export default [
  entry('login', '/login', () => import('./entry-page.vue'), { history: { isRoot: true } }),
  entry('signupWelcome', '/signup/welcome', () => import('./welcome-slides.vue')),
  entry('forgotPassword', '/forgot-password', () => import('./forgot-password')),
  entry('signup', '/signup', signup),
  entry('signupPromoter', '/signup/:sHashTrack', signup, { sample: '/signup/a-code', invites: true }),
  entry('signupPartner', '/signup-partner/:sHashInvitePartner', signup, {
    sample: '/signup-partner/a-code',
    invites: true,
  }),
  entry('signupWelcomeFirst', '/signup-welcome', signup, { props: { intro: true }, history: { isRoot: true } }),
  entry('signin', '/signin', () => import('./signin-page.vue')),
  { name: 'userLandingPage', path: '/user/landing', component: () => import('./landing-page.vue') },
] satisfies Screen[] as Screen[]
