import { mailOutline } from 'ionicons/icons'
import { BaseController } from '@/global/base/base-controller'
import { keepEntered } from '@/global/visit/entered'
import { $modal } from '@/global/dialog/modal'
import { openModal } from '@/global/dialog/overlay'
import { t } from '@/global/language/language'
import { isEmail } from '@/global/text/validator'

const makeEmptyEmails = () => ['', '', '', '', '']

async function alertInvalid(emails: string[]) {
  for (const email of emails) await $modal.alert(t('Please enter a valid email address!'), ['%s', email])
}

/** Invites people to a team by e-mail. */
export class InviteMembers extends BaseController {
  emails = makeEmptyEmails()
  /** Invalid addresses are marked, but only after the first attempt to send. */
  showsInvalid = false

  constructor(private readonly iTeamId: string) {
    super()
    keepEntered({
      name: 'emails',
      read: () => this.emails,
      write: (emails: string[]) => (this.emails = emails),
      isOnItsWay: () => this.isProcessing,
    })
  }

  addMore(): void {
    this.emails.push('')
  }

  isInvalid(email: string): boolean {
    return !!email && !isEmail(email)
  }

  /** Sends the invitations, then goes back. If an address is missing or invalid, only shows a message. */
  async sendInvite(): Promise<void> {
    if (this.isProcessing) return
    if (!this.emails[0]) return $modal.alert(t('The first email can not be empty'))
    const invalid = this.emails.filter(this.isInvalid)
    this.showsInvalid = true
    if (invalid.length) return alertInvalid(invalid)

    // `allowed: 0` gives people no extra rights in the team. The site expects `iMethod: 1` with every invitation.
    const aEmail = this.emails.filter(Boolean).map(sEmail => ({ sEmail, allowed: 0 }))
    const data = { iMethod: 1, iTeamId: this.iTeamId, aEmail }
    const onSuccess = () => (this.emails = makeEmptyEmails())
    const reply = await this.send('goal/sendInvite', data, { toast: false, onSuccess })
    if (!reply) return
    // Prevents a second tap until the confirmation is shown.
    this.isProcessing = true
    const help = { icon: mailOutline, title: 'Invites sent successfully!', text: '' } as const
    if (!this.closed) await openModal(() => import('../help/help-popup.vue'), { help }, 'popup')
    this.isProcessing = false
    this.goBack()
  }
}
