import { formScreen } from '@/global/ui/form/form-screen'

export default formScreen(() => ({
  title: 'Password',
  backArrow: true,
  text: 'Passwords must be at least 6 characters in length',
  data: { sOldPassword: '', sNewPassword: '', sNewPasswordAgain: '' },
  fields: [
    {
      name: 'sOldPassword',
      label: 'Current Password',
      kind: 'password',
      input: { autocomplete: 'current-password' },
      required: 'Please enter your current password',
    },
    {
      name: 'sNewPassword',
      label: 'New Password',
      kind: 'password',
      input: { autocomplete: 'new-password' },
      required: 'Please enter your new password',
      check: password => password.length < 6 && 'Password is at least 6 characters',
    },
    {
      name: 'sNewPasswordAgain',
      label: 'New Password (again)',
      kind: 'password',
      input: { autocomplete: 'new-password' },
      required: 'Please confirm your new password',
      check: (again, { sNewPassword }) => again !== sNewPassword && 'Confirm password does not match',
    },
  ],
  api: 'user/change_password',
  sending: { toast: 'Your password has been updated' },
}))
