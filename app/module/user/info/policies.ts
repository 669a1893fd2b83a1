/** In a file of its own, so that the sign-up can use it without loading the other screens. */
export const policies = {
  privacy: { title: 'Privacy', api: 'goal/privacyPolicy' },
  terms: { title: 'Terms of Service', api: 'goal/termOfService' },
} as const
