import { BaseController } from '@/global/base/base-controller'
import { type English, type Sentence, t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import { NotSent, Refusal, type Reply } from '@/global/request/reply'
import { getErrorMessage } from '@/global/request/send'
import { sendFile } from '@/global/file/upload'

/** The addresses of the photos. Null stands for a photo that was lost because the app has ended. */
type Photos = (string | null)[]

interface Settings {
  /** The request that creates everything but the photos, and the one that uploads a photo. */
  api: string
  uploadApi: string
  photosMissing: English
  /** Runs once the goal or the team is created, even if the member has left the screen. */
  onSuccess?: () => void
  /**
   * Returns the photo that the site's last reply asks for, and what is sent with it. `photo` is missing if the app
   * doesn't have it. Returns undefined if the site takes no further photo.
   */
  findPhoto: (reply: Reply, photos: Photos) => { photo?: string | null; data: object } | undefined
}

interface Draft {
  body: object
  /** The photos that the member has picked. Only these are uploaded, even if the site asks for another file. */
  photos: string[]
}

/**
 * Creates a goal or a team on the site, then uploads its photos one by one. After a failure, the next attempt sends only
 * what is missing.
 */
export class Maker extends BaseController {
  /**
   * The site's last successful reply. Once there is one, the goal or the team exists, and its form can't be changed any
   * more.
   */
  made?: Reply
  private photos: Photos = []
  private isDone = false

  constructor(private readonly settings: Settings) {
    super()
  }

  /** Says that the goal or the team exists, but not all of its photos are uploaded. Otherwise empty. */
  get missingPhotosText(): string {
    return this.made && !this.isDone ? t(this.settings.photosMissing) : ''
  }
  /** The same text, but empty while photos are being uploaded. */
  get failedPhotosText(): string {
    return this.isProcessing ? '' : this.missingPhotosText
  }

  /** Stored if the member leaves before all photos are uploaded, so that the missing ones can be uploaded later. */
  toJSON(): unknown {
    return this.missingPhotosText ? { made: this.made, photos: this.photos } : {}
  }
  restoreProgress({ made, photos = [] }: { made?: Reply; photos?: Photos }): void {
    Object.assign(this, { made, photos })
  }

  /** Creates the goal or the team, then uploads its photos. Returns true once everything has succeeded. */
  async create(prepare: () => Promise<Draft>, ask?: Sentence): Promise<boolean> {
    if (this.isDone) return false
    const { api, photosMissing, onSuccess } = this.settings
    const request = async ({ body, photos }: Draft) => {
      if (!this.made) {
        this.made = await $http2.post<Reply>(api, body)
        this.photos = photos.filter(Boolean)
        onSuccess?.()
      }
      return this.uploadRemainingPhotos().catch(this.rethrowWithHint)
    }
    // Photos may be left even after success: the phone has lost them, or the site takes no further one.
    const toast = () => t(this.photos.length ? photosMissing : 'Created Successfully!')
    const options = { request, toast, failText: 'Cannot create goal' } as const
    // Once the goal or the team exists, only its photos are sent, so there is nothing to prepare or to ask.
    const reply = this.made ? await this.send(api, {}, options) : await this.send(api, prepare, { ...options, ask })
    return !!reply
  }

  /**
   * A member who has left the screen doesn't see that the goal or the team exists, and might create it again. So if a
   * photo wasn't uploaded, the error message also says that only photos are missing.
   */
  private rethrowWithHint(error: unknown): never {
    const isNotUploaded = error instanceof Refusal || error instanceof NotSent
    const needsHint = this.closed && isNotUploaded
    if (!needsHint) throw error
    throw new Refusal(`${getErrorMessage(error)}\n${t(this.settings.photosMissing)}`)
  }

  /** Uploads the photos in the order in which the site asks for them. Returns the site's last reply. */
  private async uploadRemainingPhotos(): Promise<Reply> {
    const { uploadApi, findPhoto } = this.settings
    while (this.photos.some(Boolean)) {
      const next = findPhoto(this.made!, this.photos)
      if (!next) break
      const { photo, data } = next
      // The site asks for a file that the member hasn't picked, or that the phone has lost.
      if (!photo) throw new NotSent()
      const reply = await sendFile(uploadApi, photo, data, { replyNeeds: 'nothing' })
      // Keeps the id of the goal or the team, which a reply may lack. Without `is_upload`, no more photos are taken.
      this.made = { ...this.made, is_upload: 0, ...reply }
      this.photos = this.photos.filter(other => other !== photo)
    }
    this.isDone = true
    return this.made!
  }
}
