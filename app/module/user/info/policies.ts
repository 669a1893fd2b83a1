/** The texts of `policy-page.vue`. Their own file lets the sign-up use them without loading the other screens. */
export const policies = {
  privacy: { title: 'Privacy', api: 'goal/privacyPolicy' },
  terms: { title: 'Terms of Service', api: 'goal/termOfService' },
} as const
