/** Also for who signs up: those come without the other screens. */
export const policies = {
  privacy: { title: 'Privacy', api: 'goal/privacyPolicy' },
  terms: { title: 'Terms of Service', api: 'goal/termOfService' },
}
