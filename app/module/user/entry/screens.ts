import { defineScreens, type Screen } from '@/global/screens'

/** Everything before the sign-in opens without a session and ends the one there is; no way back leads there. */
const entry = (path: string, component: Screen['component'], more?: Partial<Screen>): Screen => ({
  path,
  component,
  history: false,
  signedOut: true,
  endsSession: true,
  ...more,
})

const signup = () => import('./signup-page.vue')

export default defineScreens([
  entry('/login', () => import('./entry-page.vue'), { history: { isRoot: true } }),
  entry('/signup/welcome', () => import('./welcome-slides.vue')),
  entry('/forgot-password', () => import('./forgot-password')),
  entry('/signup', signup),
  entry('/signup/:sHashTrack', signup, { sample: '/signup/a-code', invites: true }),
  entry('/signup-partner/:sHashInvitePartner', signup, {
    sample: '/signup-partner/a-code',
    invites: true,
  }),
  entry('/signup-welcome', signup, { props: { intro: true }, history: { isRoot: true } }),
  entry('/signin', () => import('./signin-page.vue')),
  { path: '/user/landing', component: () => import('./landing-page.vue') },
])
