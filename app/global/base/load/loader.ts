import { getVersion, Reading } from '@/global/request/changes'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { $history } from '@/global/navigation/router'
import { Controller } from '../controller'
import { onReturn } from '../while-open'

export interface LoaderSettings<T> extends Pick<SendOptions, 'method' | 'cache' | 'failText' | 'quiet' | 'via'> {
  /** Takes over a good reply: the first one, and each that reads it again. */
  take?: (reply: T) => void
  /** After a refusal, which is said first; a screen without its subject leads back, where it can, unless told otherwise. */
  refused?: () => void
  /** A refusal leads nowhere and leaves "Try again": there is more on the screen. */
  stays?: boolean
  /**
   * For what goes on from its first reply, as a form does: that one holds what the member has just done. A function tells
   * whether it has gone on by now.
   */
  once?: boolean | (() => boolean)
}

/**
 * What a screen shows once the site has sent it. `Loaded` draws grey shapes until then, and "Try again" when it didn't
 * come. After a change of the member's it's read again in place, as `changes.ts` tells.
 *
 *     readonly loader = new Loader('goal/goalItem', { iGoalId }, { take: reply => this.item.merge(reply) })
 *     <Loaded :by="vm.loader">…</Loaded>
 */
export class Loader<T = Reply> extends Controller {
  isReady = false
  isLost = false
  isAsking = false
  reply?: T
  private readonly reading = new Reading(
    () => this.ask({ quiet: true }),
    () => this.isReady && !this.closed && !this.goesOn(),
  )

  constructor(
    private readonly api: string,
    private readonly data: object | undefined = undefined,
    private readonly settings: LoaderSettings<T> = {},
  ) {
    super()
    void this.load()
    onReturn(() => (this.isReady ? this.reading.renew() : this.load()))
  }

  /** Also what "Try again" does. */
  load(): Promise<void> {
    return this.ask({ lost: () => (this.isLost = true), waitsForChanges: this.isReady || !!this.settings.once })
  }

  /** Asks the site again; what is shown stays when that fails. */
  refresh(): Promise<void> {
    return this.ask({ cache: false })
  }

  /** Reads again what the member has changed since. */
  renew(): Promise<void> {
    return this.reading.renew()
  }

  private goesOn(): boolean {
    const { once } = this.settings
    return typeof once === 'function' ? once() : !!once
  }

  private async ask(options: SendOptions): Promise<void> {
    if (this.isAsking) return
    const { take, refused = this.giveUp, once: _, ...settings } = this.settings
    const asked = getVersion()
    this.isLost = false
    const reply = await this.send<T>(this.api, this.data, {
      method: 'get',
      isLoad: true,
      busy: 'isAsking',
      toast: false,
      ...settings,
      ...options,
    })
    if (reply && !this.closed) {
      this.reply = reply
      try {
        take?.(reply)
        this.isReady = true
        this.reading.shows(options.waitsForChanges === false ? asked : getVersion())
      } catch (error) {
        // What it's all about is missing.
        console.error(error)
        this.isLost = !this.isReady
      }
    } else if (!this.isReady && !this.isLost && !this.closed) refused()
  }

  private giveUp(): void {
    if (this.settings.stays || !$history.hasPrev()) this.isLost = true
    else this.goBack()
  }
}
