import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { isEmail } from '@/global/text/validator'
import { SiteText } from './site-text'

/** The text that comes from the site is the message, ready to be changed. */
export class UserInviteCtrl extends SiteText {
  sRecipients = ''
  /** Not sent until the box was touched. */
  bIsFriendship?: boolean = undefined

  constructor() {
    super('user/getSettingInvite')
  }

  isValidData(sRecipients: string): boolean {
    const wrong = !sRecipients
      ? 'Recipients can not be empty'
      : !sRecipients.split(',').every(address => isEmail(address.trim())) && 'Please enter a valid email address!'
    if (wrong) $modal.alert(t(wrong))
    return !wrong
  }

  async sendInvite(): Promise<void> {
    // One address a line is as good; the site knows commas only.
    const sRecipients = this.sRecipients.trim().replace(/\s*,?\s*\n\s*/g, ', ')
    if (this.isProcessing || !this.isValidData(sRecipients)) return
    const { text: sMessage, bIsFriendship } = this
    if (await this.send('user/inviteEmail', { sRecipients, sMessage, bIsFriendship })) this.goBack()
  }
}
