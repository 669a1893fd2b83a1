/** A file of its own, so that the sign-up doesn't load the other screens. */
export const policies = {
  privacy: { title: 'Privacy', api: 'goal/privacyPolicy' },
  terms: { title: 'Terms of Service', api: 'goal/termOfService' },
} as const
