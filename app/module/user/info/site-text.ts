import { BaseController } from '@/global/base/BaseController'

/** A text that the site answers as the whole reply. */
export class SiteText extends BaseController {
  text = ''
  isReady = false

  constructor(private readonly api: string) {
    super()
    void this.init()
  }

  async init(): Promise<void> {
    const reply = await this.send<unknown>(this.api, {})
    if (!reply) return
    this.text = typeof reply === 'string' ? reply : ''
    this.isReady = true
  }
}
