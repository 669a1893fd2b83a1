/** The address is also the name under which the phone keeps the password. */
export const emailInput = { kind: 'email', input: { name: 'email', autocomplete: 'username' } } as const
