import { BaseController } from '@/global/base/base-controller'
import { type English, type Sentence, t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import { NotSent, Refusal, type Reply } from '@/global/request/reply'
import { getErrorMessage } from '@/global/request/send'
import { sendFile } from '@/global/file/upload'

/** Photos don't outlast the app: then there is null in their place. */
type Photos = (string | null)[]

interface Settings {
  /** The request that makes everything but the photos, and the one that uploads a photo. */
  api: string
  uploadApi: string
  photosMissing: English
  /** Called once it's made, also when the member has left meanwhile. */
  whenDone?: () => void
  /** The photo that the site's last answer asks for next, and what is sent with it. */
  findPhoto: (reply: Reply, photos: Photos) => { photo?: string | null; data: object } | undefined
}

interface Draft {
  body: object
  /** The files that the member has picked: no others are ever sent. */
  photos: string[]
}

/** Makes something on the site whose photos follow one by one. The next try sends only what is missing. */
export class Maker extends BaseController {
  /** The site's last good answer. Once there is one, nothing can be changed any more. */
  made?: Reply
  private photos: Photos = []
  private isDone = false

  constructor(private readonly settings: Settings) {
    super()
  }

  get missing(): string {
    return this.isProcessing ? '' : this.rest
  }
  get rest(): string {
    return this.made && !this.isDone ? t(this.settings.photosMissing) : ''
  }

  /** What is still missing, for who comes back to it. */
  toJSON(): unknown {
    return this.rest ? { made: this.made, photos: this.photos } : {}
  }
  putBack({ made, photos = [] }: { made?: Reply; photos?: Photos }): void {
    Object.assign(this, { made, photos })
  }

  /** Answers whether all of it is there. */
  async make(write: () => Promise<Draft>, ask?: Sentence): Promise<boolean> {
    if (this.isDone) return false
    const { api, photosMissing, whenDone } = this.settings
    const via = async ({ body, photos }: Draft) => {
      if (!this.made) {
        this.made = await $http2.post<Reply>(api, body)
        this.photos = photos.filter(Boolean)
        whenDone?.()
      }
      return this.sendPhotos().catch(error => {
        const isUndone = error instanceof Refusal || error instanceof NotSent
        // Who has left doesn't see that all else is made, and might make it once more.
        throw this.closed && isUndone ? new Refusal(`${getErrorMessage(error)}\n${t(photosMissing)}`) : error
      })
    }
    const texts = {
      toast: () => t(this.photos.length ? photosMissing : 'Created Successfully!'),
      failText: 'Cannot create goal',
    } as const
    return !!(await this.send(api, this.made ? {} : write, { via, ask: this.made ? undefined : ask, ...texts }))
  }

  private async sendPhotos(): Promise<Reply> {
    const { uploadApi, findPhoto } = this.settings
    while (this.photos.some(Boolean)) {
      const next = findPhoto(this.made!, this.photos)
      if (!next) break
      const { photo, data } = next
      // The site asks for a file that nobody has picked.
      if (!photo) throw new NotSent()
      const reply = await sendFile(uploadApi, photo, data, { needs: false })
      this.made = { ...this.made, is_upload: 0, ...reply }
      this.photos = this.photos.filter(other => other !== photo)
    }
    this.isDone = true
    return this.made!
  }
}
