import { BaseController } from '@/global/base/base-controller'
import { type English, type Sentence, t } from '@/global/language/language'
import { $http2, headers } from '@/global/request/http2'
import { Cancelled, type Reply } from '@/global/request/reply'
import { failUpload } from '@/global/file/upload'

interface Settings {
  /** The request that makes everything but the photos, and the one that uploads a photo. */
  api: string
  uploadApi: string
  photosMissing: English
  /** Called once it's made, also when the member has left meanwhile. */
  whenDone?: () => void
  /** The photo that the site's last answer asks for next, and what is sent with it. */
  findPhoto: (reply: Reply, photos: string[]) => { photo?: string; data: object } | undefined
}

/** Makes something on the site whose photos follow one by one. The next try sends only what is missing. */
export class Maker extends BaseController {
  /** The site's last good answer. Once there is one, nothing can be changed any more. */
  made?: Reply
  private photos: string[] = []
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

  /** Answers whether all of it is there. `photos` are the files that the member has picked: no others are ever sent. */
  async make(body: object, photos: string[], ask?: Sentence): Promise<boolean> {
    if (this.isDone) return false
    const { api, photosMissing, whenDone } = this.settings
    const { token } = headers
    const via = async () => {
      if (!this.made) {
        this.made = await $http2.post<Reply>(api, body)
        this.photos = photos.filter(Boolean)
        if (token === headers.token) whenDone?.()
      }
      return this.sendPhotos(token)
    }
    const texts = {
      toast: () => t(this.photos.length ? photosMissing : 'Created Successfully!'),
      failText: 'Cannot create goal',
    } as const
    return !!(await this.send(api, body, { via, ask: this.made ? undefined : ask, ...texts }))
  }

  /** Goes on when the member has left the screen meanwhile, but not in somebody else's session. */
  private async sendPhotos(token: string): Promise<Reply> {
    const { uploadApi, findPhoto } = this.settings
    while (this.photos.length) {
      if (token !== headers.token) throw new Cancelled()
      const next = findPhoto(this.made!, this.photos)
      if (!next) break
      const { photo, data } = next
      if (!photo) return failUpload('The site asks for a file that nobody has picked')
      const reply = await $http2.upload<Reply>(uploadApi, photo, { ...data }).catch(failUpload)
      this.made = { ...this.made, is_upload: 0, ...reply }
      this.photos = this.photos.filter(other => other !== photo)
    }
    this.isDone = true
    return this.made!
  }
}
