import { BaseController } from '@/global/base/base-controller'
import { type English, type Sentence, t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import { NotSent, Refusal, type Reply } from '@/global/request/reply'
import { getErrorMessage } from '@/global/request/send'
import { sendFile } from '@/global/file/upload'

/** The addresses of photos that aren't uploaded yet. Null stands for one that was lost because the app has ended. */
type Photos = (string | null)[]

interface Settings {
  /** The request that creates everything but the photos, and the one that uploads a photo. */
  api: string
  uploadApi: string
  photosMissing: English
  /** Runs once the goal or the team is created, even if the member has left the screen. */
  onSuccess?: () => void
  /**
   * Returns the photo that has to be uploaded after a reply of the site, and what is sent with it. `photo` is missing
   * if the app doesn't have it. Returns undefined if the site takes no further photo.
   */
  findNextPhoto: (lastReply: Reply, photos: Photos) => { photo?: string | null; data: object } | undefined
}

/** What is sent, once everything that it needs is ready. */
interface Prepared {
  body: object
  /** The photos that the member has picked. Only these are uploaded, even if the site asks for another file. */
  photos: string[]
}

/**
 * Creates a goal or a team on the site, then uploads its photos one by one. After a failure, the next attempt sends only
 * what is missing.
 */
export class Maker extends BaseController {
  /** The site's last successful reply. */
  lastReply?: Reply
  private photos: Photos = []
  /** The goal or the team exists on the site, with all of its photos. */
  areUploadsDone = false

  constructor(private readonly settings: Settings) {
    super()
  }

  /** The goal or the team exists on the site, so its form can't be changed any more. Photos may still be missing. */
  get isCreated(): boolean {
    return !!this.lastReply
  }
  /** Says that the goal or the team exists, but not all of its photos are uploaded. Otherwise empty. */
  get missingPhotosText(): string {
    return this.isCreated && !this.areUploadsDone ? t(this.settings.photosMissing) : ''
  }
  /** Like `missingPhotosText`, but empty while photos are being uploaded. */
  get failedPhotosText(): string {
    return this.isProcessing ? '' : this.missingPhotosText
  }

  /** What the phone stores if the member leaves before all photos are uploaded, so that the rest can follow later. */
  toJSON(): unknown {
    return this.missingPhotosText ? { made: this.lastReply, photos: this.photos } : {}
  }
  restoreProgress({ made, photos = [] }: { made?: Reply; photos?: Photos }): void {
    Object.assign(this, { lastReply: made, photos })
  }

  /** Creates the goal or the team, then uploads its photos. Returns true once everything has succeeded. */
  async createWithPhotos(prepare: () => Promise<Prepared>, ask?: Sentence): Promise<boolean> {
    if (this.areUploadsDone) return false
    const { api, photosMissing, onSuccess } = this.settings
    const request = async ({ body, photos }: Prepared) => {
      if (!this.isCreated) {
        this.lastReply = await $http2.post<Reply>(api, body)
        this.photos = photos.filter(Boolean)
        onSuccess?.()
      }
      return this.uploadRequestedPhotos().catch(this.rethrowWithHint)
    }
    // Photos may be left even after success: the phone has lost them, or the site takes no further one.
    const toast = () => t(this.photos.length ? photosMissing : 'Created Successfully!')
    const options = { request, toast, failText: 'Cannot create goal' } as const
    // If the goal or the team exists, only its photos are sent, so there is nothing to prepare or to ask.
    const sending = this.isCreated ? this.send(api, {}, options) : this.send(api, prepare, { ...options, ask })
    return !!(await sending)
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
  private async uploadRequestedPhotos(): Promise<Reply> {
    const { uploadApi, findNextPhoto } = this.settings
    while (this.photos.some(Boolean)) {
      const next = findNextPhoto(this.lastReply!, this.photos)
      if (!next) break
      const { photo, data } = next
      // The site asks for a file that the member hasn't picked, or that the phone has lost.
      if (!photo) throw new NotSent()
      const reply = await sendFile(uploadApi, photo, data, { replyNeeds: 'nothing' })
      // Keeps the id of the goal or the team, which `reply` may lack. Without `is_upload`, no more photos are taken.
      this.lastReply = { ...this.lastReply, is_upload: 0, ...reply }
      this.photos = this.photos.filter(other => other !== photo)
    }
    this.areUploadsDone = true
    return this.lastReply!
  }
}
