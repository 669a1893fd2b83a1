import { BaseController } from '@/global/base/BaseController'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { $viewer } from '@/global/session/viewer'

export class UserSendFeedbackCtrl extends BaseController {
  comment = ''
  isSent = false

  async sendFeedback(): Promise<void> {
    if (!this.comment) return $modal.alert(t('Comment can not be empty'))
    const { profile, setting } = $viewer.get()
    const reply = await this.send('user/sendFeedback', {
      comment: this.comment,
      firstname: profile?.first_name ?? '',
      lastname: profile?.last_name ?? '',
      email: setting?.email ?? '',
    })
    if (reply) this.isSent = true
  }
}
