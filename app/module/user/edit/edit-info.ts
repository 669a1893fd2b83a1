import { BaseController } from '@/global/base/BaseController'
import { getPicture } from '@/global/device/camera'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { $session } from '@/global/session/session'
import { upload } from '@/global/request/upload'
import { $viewer } from '@/global/session/viewer'
import { readPictures } from './new-pictures'

/** The member's own details. Every field that the site sent goes back to it, also those that the form doesn't show. */
export class UserEditInfoCtrl extends BaseController {
  formData: Record<string, any>
  isLoaded = false
  /** The picture that the profile has now. */
  currentPhoto = ''
  /** A newly chosen one. */
  sImgSrc = ''

  constructor(iUserId: string) {
    super()
    this.formData = { id: iUserId, gender: '' }
    void this.getForm(iUserId)
  }

  private async getForm(iUserId: string): Promise<void> {
    const reply = await this.send(
      'user/detail',
      { iUserId, fields: 'profile,imgProfile,isProfileImg' },
      { method: 'get', cache: false, busy: false, failText: t('Can not get data from server') },
    )
    if (!reply) return this.goBack()
    Object.assign(this.formData, reply.profile)
    if (reply.isProfileImg) this.currentPhoto = reply.sProfilePhotoUrl
    this.isLoaded = true
  }

  async selectPhoto(): Promise<void> {
    this.sImgSrc = (await getPicture('PHOTOLIBRARY')) ?? this.sImgSrc
  }

  private get missing(): string | undefined {
    const isEmpty = (field: string) => !String(this.formData[field] ?? '').trim()
    if (isEmpty('first_name')) return 'First name can not be empty'
    if (isEmpty('last_name')) return 'Last name can not be empty'
  }

  async onSave(): Promise<void> {
    if (!this.isLoaded || this.isProcessing) return
    if (this.missing) return $modal.alert(t(this.missing))
    const { formData, sImgSrc } = this
    // Whoever leaves early has changed their details all the same: the app must not go on with the old ones.
    const token = $session.token()
    const options = { failText: t('Can not process your request'), isClosed: () => $session.token() !== token }
    const reply = sImgSrc
      ? await upload(this, 'user/edit_info', sImgSrc, { ...formData, sImgSrc }, options)
      : await this.send('user/edit_info', formData, options)
    if (!reply) return
    $viewer.update({ profile: { ...formData }, ...readPictures(reply) })
    this.goBack()
  }
}
