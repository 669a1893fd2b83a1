import { $session } from '@/global/session/session'
import { isEmail, isEmpty } from '@/global/text/validator'
import { findTimeZone } from '../timezone'
import { EntryForm } from './entry-form'
import { signupSuccess } from './import'
import { sendSignup, type SignupRecord, userSignupData } from './signup-data'

export class UserSignupCtrl extends EntryForm {
  data = userSignupData.data

  constructor(codes: Pick<SignupRecord, 'sHashTrack' | 'sCodeInvitePartner'> = {}) {
    super()
    Object.assign(this.data, codes, { sTimeZone: findTimeZone() })
  }

  isValidStep1(): boolean {
    const { sFirstName, sLastName, sEmail = '', sPassword = '' } = this.data
    return this.passes([
      ['sFirstName', isEmpty(sFirstName), 'First Name can not be empty'],
      ['sLastName', isEmpty(sLastName), 'Last Name can not be empty'],
      ['sEmail', isEmpty(sEmail), 'Email is not valid'],
      ['sEmail', !isEmail(sEmail), 'Please enter a valid email address!'],
      ['sPassword', !sPassword, 'Password can not be empty'],
      ['sPassword', sPassword.length < 6, 'Password must have at least 6 characters'],
      ['sPassword', sPassword.includes(' '), 'Password should not contain space'],
    ])
  }

  async endStep1(): Promise<void> {
    if (this.isProcessing || !this.isValidStep1()) return
    const { sEmail } = this.data
    if (await this.send('user/signup_check_email', { sEmail })) await this.endStep3()
  }

  async endStep3(): Promise<void> {
    // Whoever wandered off meanwhile has an account now and couldn't make it again: only another session outdates it.
    const reply = await sendSignup('user/signup_account', this.data, { on: this, isClosed: $session.isOpen })
    if (reply) signupSuccess(reply, this.data)
  }
}
