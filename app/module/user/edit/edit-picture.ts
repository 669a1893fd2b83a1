import { BaseController } from '@/global/base/base-controller'
import { getPicture } from '@/global/file/camera'
import { t } from '@/global/language/language'
import { keepEntered } from '@/global/visit/entered'
import { confirmNewPick } from '@/global/visit/picks'
import type { Reply } from '@/global/request/reply'
import { sendFile } from '@/global/file/upload'
import { $viewer } from '@/global/session/viewer'
import { type Square, toCoordinates } from './crop'
import { readProfilePicture } from './read-profile-picture'

/**
 * Changes the member's profile picture or cover photo. Of a profile picture, they choose a square part. The member is asked
 * for a picture at once, and the screen closes if they pick none.
 */
export class EditPicture extends BaseController {
  imgSrc = ''
  /** The size of the picture on the screen. The square in `sCoordinates` refers to it. */
  iWidth = 0
  iHeight = 0
  sCoordinates = ''
  private picking?: Promise<string | undefined>
  private readonly entered = keepEntered({
    name: 'picture',
    read: () => this.imgSrc,
    write: (picture: string) => (this.imgSrc = picture),
    isOnItsWay: () => this.isProcessing,
  })

  constructor(
    private readonly iUserId: string,
    private readonly isCover: boolean,
  ) {
    super()
    // Waits for `keepEntered`, which may restore a picture that was picked before. Then the member isn't asked for one.
    queueMicrotask(() => {
      if (!this.imgSrc) void this.pickPicture()
    })
  }

  async pickPicture(): Promise<void> {
    if (this.isProcessing || !(await confirmNewPick())) return
    const picking = getPicture()
    this.picking = picking
    const picture = await picking
    // The member has begun to pick another picture.
    if (this.picking !== picking) return
    if (picture) this.imgSrc = picture
    else if (!this.imgSrc) this.goBack()
  }

  setSquare(square: Square, width: number, height: number): void {
    this.iWidth = width
    this.iHeight = height
    this.sCoordinates = toCoordinates(square)
  }

  /** Uploads the picture, then leaves the screen. */
  async save(): Promise<void> {
    if (!this.imgSrc) return
    const { iUserId, iWidth, iHeight, sCoordinates } = this
    const api = this.isCover ? 'user/edit_cover' : 'user/edit_avatar'
    const data = this.isCover ? { iUserId } : { iUserId, iWidth, iHeight, sCoordinates }
    const reply = await this.send(api, data, {
      request: fields => sendFile(api, this.imgSrc, fields),
      toast: (reply: Reply) => reply.message || t('Edited successfully'),
      onSuccess: reply => {
        this.entered.markSaved()
        if (!this.isCover) $viewer.update(readProfilePicture(reply))
      },
    })
    if (reply) this.goBack()
  }
}
