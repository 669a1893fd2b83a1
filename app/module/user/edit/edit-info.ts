import { BaseController } from '@/global/base/BaseController'
import { Loader } from '@/global/base/Loader'
import { isSet } from '@/global/base/values'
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
  readonly loader: Loader
  /** The picture that the profile has now. */
  currentPhoto = ''
  /** A newly chosen one. */
  sImgSrc = ''

  constructor(iUserId: string) {
    super()
    this.formData = { id: iUserId, gender: '' }
    const fields = 'profile,imgProfile,isProfileImg'
    this.loader = new Loader(
      'user/detail',
      { iUserId, fields },
      {
        cache: false,
        failText: t('Can not get data from server'),
        take: reply => {
          Object.assign(this.formData, reply.profile)
          if (isSet(reply.isProfileImg)) this.currentPhoto = reply.sProfilePhotoUrl
        },
      },
    )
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
    if (!this.loader.isReady || this.isProcessing) return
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
