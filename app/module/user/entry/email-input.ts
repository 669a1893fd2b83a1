/** The field for the e-mail address. Because of "username", the phone saves the password under this address. */
export const emailInput = { kind: 'email', inputProps: { name: 'email', autocomplete: 'username' } } as const
