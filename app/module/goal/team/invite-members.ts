import { mailOutline } from 'ionicons/icons'
import { BaseController } from '@/global/base/BaseController'
import { $modal } from '@/global/dialog/modal'
import { openModal } from '@/global/dialog/overlay'
import { t } from '@/global/language/language'
import { useUnsent } from '@/global/navigation/unsent'
import { isEmail } from '@/global/text/validator'

/** Asks people to a team by their e-mail addresses. */
export class TeamInviteCtrl extends BaseController {
  emails: string[]
  /** Faults show from the first try on. */
  isTried = false
  private readonly unsent = useUnsent<string[]>()

  constructor(private readonly iTeamId: string) {
    super()
    this.emails = this.unsent.typed ?? ['', '', '', '', '']
  }

  /** For whoever looks up who was invited already. What is on its way isn't typed text any more. */
  keepTyped(): void {
    if (!this.isProcessing) this.unsent.keep(this.emails)
  }

  addMore(): void {
    this.emails.push('')
  }

  isWrong(email: string): boolean {
    return !!email && !isEmail(email)
  }

  async sendInvite(): Promise<void> {
    if (!this.emails[0]) return $modal.alert(t('The first email can not be empty'))
    if (this.isProcessing) return
    const wrong = this.emails.filter(this.isWrong)
    this.isTried = true
    for (const email of wrong) await $modal.alert(t('Please enter a valid email address!'), email)
    if (wrong.length) return

    const aEmail = this.emails.filter(Boolean).map(sEmail => ({ sEmail, allowed: 0 }))
    const data = { iMethod: 1, iTeamId: this.iTeamId, aEmail }
    let isTaken = false
    const reply = await this.send('goal/sendInvite', data, { toast: false, keep: () => (isTaken = true) })
    if (!reply) return void (this.closed && !isTaken && this.keepTyped())
    // What says so may take a moment to come: until then nobody is asked twice.
    this.isProcessing = true
    const help = { icon: mailOutline, title: 'Invites sent successfully!', text: '' }
    await openModal(() => import('../parts/help-popup.vue'), { help }, 'popup')
    this.goBack()
  }
}
