import { readText } from '@/global/request/values'
import { t } from '@/global/language/language'
import { isEmail } from '@/global/text/validator'
import { formScreen } from '@/global/ui/form/form-screen'

/**
 * Puts a comma between the addresses, because the site takes only commas. Members also type line breaks, spaces or semicolons
 * there, and a comma after the last address.
 */
const toCommaSeparated = (text: unknown) =>
  readText(text)
    .split(/[\s,;]+/)
    .filter(Boolean)
    .join(', ')

export default formScreen(() => ({
  backArrow: true,
  heading: 'Invite Your Friends',
  text: 'Invite your friends to join! Enter up to 10 email addresses separated by commas in the recipients box below. If your friends decide to sign up, a friend request from you will be waiting for them when they first sign in.',
  load: { api: 'user/getSettingInvite', data: {}, isOptional: true },
  // The reply is nothing but the message that the site proposes.
  fields: (_data, message) => [
    {
      name: 'sRecipients',
      label: 'Recipients',
      kind: 'long',
      note: 'Comma-separated list, or one-email-per-line.',
      inputProps: { rows: 3, inputmode: 'email', autocapitalize: 'off', autocorrect: 'off', spellcheck: false },
      validate(text) {
        const recipients = toCommaSeparated(text)
        if (!recipients) return 'Recipients can not be empty'
        const hasInvalid = recipients.split(', ').some(address => !isEmail(address))
        return hasInvalid && 'Please enter a valid email address!'
      },
    },
    { name: 'sMessage', label: 'Custom Message', kind: 'long', initial: readText(message), inputProps: { rows: 5 } },
    {
      name: 'bIsFriendship',
      label: 'Send a friend request if the user(s) join(s) the network',
      kind: 'tick',
      inputProps: { on: true, off: false },
    },
  ],
  api: 'user/inviteEmail',
  sendOptions: {
    replyNeeds: 'nothing',
    toast: ({ message }) => readText(message) || t('Your invitations have been sent.'),
  },
  body: ({ sRecipients, ...data }) => ({ sRecipients: toCommaSeparated(sRecipients), ...data }),
  button: 'Send Invites',
  buttons: 'below',
}))
