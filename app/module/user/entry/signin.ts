import { goToPage } from '@/global/navigation/navigation'
import { startSession } from '@/global/session/session'
import { storage } from '@/global/device/storage'
import { isEmail } from '@/global/text/validator'
import { EntryForm } from './entry-form'

export class UserSigninCtrl extends EntryForm {
  loginData = { sEmail: '', sPassword: '' }
  /** Taken before a keyboard makes the window smaller. */
  private readonly height = window.innerHeight

  async doLogin(): Promise<void> {
    const { sEmail, sPassword } = this.loginData
    if (this.isProcessing) return
    const isComplete = this.passes([
      ['sEmail', !sEmail, 'Email is empty!'],
      ['sEmail', !isEmail(sEmail), 'Please enter a valid email address!'],
      ['sPassword', !sPassword, 'Password is empty!'],
    ])
    const reply = isComplete && (await this.send('user/login', { sEmail, sPassword }))
    if (!reply) return
    this.loginData = { sEmail: '', sPassword: '' }
    storage.set('device_height', String(this.height))
    startSession(reply)
    goToPage('#/app/user/landing')
  }
}
