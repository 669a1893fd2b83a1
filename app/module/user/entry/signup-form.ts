import { Form } from '@/global/base/form/form'
import { $session } from '@/global/session/session'
import { isEmail, isEmpty } from '@/global/text/validator'
import { emailInput } from './email-input'
import { signupSuccess } from './finish-signup'
import { ensureEmailIsFree, getSignupOptions, type SignupRecord, userSignupData } from './signup-data'

export const makeSignupForm = (codes: Pick<SignupRecord, 'sHashTrack' | 'sCodeInvitePartner'> = {}) =>
  new Form({
    // The form writes into this object, so what was typed is still there when the sign-up is opened again.
    data: Object.assign(userSignupData.data, codes),
    fields: [
      {
        name: 'sFirstName',
        label: 'FIRST NAME',
        kind: 'name',
        half: true,
        inputProps: { name: 'given-name', autocomplete: 'given-name' },
        validate: name => isEmpty(name) && 'First Name can not be empty',
      },
      {
        name: 'sLastName',
        label: 'LAST NAME',
        kind: 'name',
        half: true,
        inputProps: { name: 'family-name', autocomplete: 'family-name' },
        validate: name => isEmpty(name) && 'Last Name can not be empty',
      },
      {
        name: 'sEmail',
        label: 'EMAIL',
        ...emailInput,
        validate: email => {
          if (isEmpty(email)) return 'Email is not valid'
          return !isEmail(email) && 'Please enter a valid email address!'
        },
      },
      {
        name: 'sPassword',
        label: 'CREATE PASSWORD',
        kind: 'password',
        inputProps: { name: 'new-password', autocomplete: 'new-password' },
        required: 'Password can not be empty',
        validate: password => {
          if (password.length < 6) return 'Password must have at least 6 characters'
          return password.includes(' ') && 'Password should not contain space'
        },
      },
    ],
    api: 'user/signup_account',
    async beforeSending(record: SignupRecord) {
      // Loaded only now, so that the first screen shows sooner.
      const { guessTimeZone } = await import('../timezone')
      record.sTimeZone = guessTimeZone()
    },
    sendOptions: {
      ...getSignupOptions('user/signup_account', 'token_id', ensureEmailIsFree),
      // The sign-up goes on if the person leaves this screen. The account exists by then, so they couldn't repeat it. Only
      // signing in meanwhile ends it.
      isClosed: $session.isOpen,
    },
    // Also opens the next screen, so `next` has nothing to do.
    onSuccess: signupSuccess,
    next: () => {},
  })
