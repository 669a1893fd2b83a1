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
      inputProps: { autocomplete: 'current-password' },
      required: 'Please enter your current password',
    },
    {
      name: 'sNewPassword',
      label: 'New Password',
      kind: 'password',
      inputProps: { autocomplete: 'new-password' },
      required: 'Please enter your new password',
      validate: password => password.length < 6 && 'Password is at least 6 characters',
    },
    {
      name: 'sNewPasswordAgain',
      label: 'New Password (again)',
      kind: 'password',
      inputProps: { autocomplete: 'new-password' },
      required: 'Please confirm your new password',
      validate: (again, { sNewPassword }) => again !== sNewPassword && 'Confirm password does not match',
    },
  ],
  api: 'user/change_password',
  sendOptions: { toast: 'Your password has been updated' },
}))
