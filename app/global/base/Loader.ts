import { allAnswered, hasChangedSince, isChanging, mayLackChange, soonAnswered, tick } from '@/global/request/changes'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { $history } from '@/global/navigation/router'
import { BaseController } from './BaseController'

export interface LoaderSettings<T> extends Pick<SendOptions, 'method' | 'cache' | 'failText' | 'quiet' | 'via'> {
  /** Takes over a good reply, the first one and each that a refresh brings. */
  take?: (reply: T) => void
  /** After a refusal, which is said first; a screen without its subject leads back, where it can, unless told otherwise. */
  refused?: () => void
  /** A refusal leads nowhere and leaves "Try again": there is more on the screen. */
  stays?: boolean
  /** What comes will be changed: it must not be older than what the member saved a moment ago. */
  waits?: boolean
  /** The screen has kept what it showed: that stands there at once, and is only read again. */
  isKnown?: boolean
}

/**
 * What a screen shows once the site has sent it. `Loaded` draws grey shapes until then, and "Try again" when it didn't
 * come.
 *
 *     readonly loader = new Loader('goal/goalItem', { iGoalId }, { take: reply => this.item.merge(reply) })
 *     <Loaded :by="vm.loader">…</Loaded>
 */
export class Loader<T = Reply> extends BaseController {
  isReady = false
  isLost = false
  isAsking = false
  reply?: T
  /** What is shown holds whatever the member had changed by then. */
  private upTo = 0
  private readonly first: Promise<void>

  constructor(
    private readonly api: string,
    private readonly data: object | undefined = undefined,
    private readonly settings: LoaderSettings<T> = {},
  ) {
    super()
    this.isReady = !!settings.isKnown
    this.first = settings.waits && isChanging() ? soonAnswered().then(this.load) : this.load()
    // What is known doesn't give way to a reply that may lack something: that one is asked for again.
    if (settings.isKnown) void this.renew()
  }

  /** Also what "Try again" does. */
  load(): Promise<void> {
    return this.ask({ lost: () => (this.isLost = true) })
  }

  /** Asks the site again; what is shown stays when that fails. */
  async refresh(): Promise<void> {
    await this.ask({ cache: false })
    // The member may have done something before the answer came.
    void this.renew()
  }

  /** Asks again if the member has changed something since. */
  async renew(): Promise<void> {
    // An earlier reply might lack what is still on its way, also the first one.
    if (this.isReady ? hasChangedSince(this.upTo) : isChanging()) await Promise.all([this.first, allAnswered()])
    if (this.isReady && hasChangedSince(this.upTo)) await this.ask({ quiet: true })
  }

  private async ask(options: SendOptions): Promise<void> {
    if (this.isAsking) return
    const { take, refused = this.giveUp, ...settings } = this.settings
    // What is there already must not go back to how it was before the member did something.
    const isExtra = this.isReady
    const asked = tick()
    this.isLost = false
    const reply = await this.send<T>(this.api, this.data, {
      method: 'get',
      isLoad: true,
      busy: 'isAsking',
      toast: false,
      ...settings,
      ...options,
    })
    if (reply && isExtra && mayLackChange(asked)) return
    if (reply && !this.closed) {
      this.reply = reply
      this.upTo = asked
      try {
        take?.(reply)
        this.isReady = true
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
