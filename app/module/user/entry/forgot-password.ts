import { $modal } from '@/global/dialog/modal'
import { goToPage } from '@/global/navigation/navigation'
import { isEmail } from '@/global/text/validator'
import { EntryForm } from './entry-form'

const SENT =
  'You have been sent an email with instructions how to reset your password. If the email does not arrive within ' +
  'several minutes, be sure to check your spam or junk mail folders.'

export class UserForgotPasswordCtrl extends EntryForm {
  data = { sEmail: '' }

  async onResetPassword(): Promise<void> {
    const { sEmail } = this.data
    if (this.isProcessing) return
    const isComplete = this.passes([
      ['sEmail', !sEmail, 'Please enter your email'],
      ['sEmail', !isEmail(sEmail), 'Please enter a valid email'],
    ])
    if (!isComplete || !(await this.send('user/forgot', { sEmail }))) return
    $modal.alert(SENT)
    goToPage('#/app/signin')
  }
}
