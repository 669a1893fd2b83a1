import { isEmail } from '@/global/text/validator'
import { settingForm } from '../setting-form'

export default settingForm(({ email }) => ({
  title: 'Email Address',
  text: 'You will use your email address to login',
  data: { sEmail: email },
  fields: [
    {
      name: 'sEmail',
      label: 'Email Address',
      kind: 'email',
      placeholder: 'name@example.com',
      inputProps: { autocomplete: 'email' },
      validate: email => !isEmail(email) && 'Invalid email address',
    },
  ],
  api: 'setting/general_email',
  sendOptions: { toast: 'Your email has been updated' },
}))
