import { $modal } from '@/global/dialog/modal'
import { createEvent } from '@/global/events'
import { type English, t } from '@/global/language/language'
import { getVersion, readKept, Reading } from '@/global/request/changes'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { $history } from '@/global/navigation/router'
import { BaseController } from '../base-controller'
import { onGone, onSeenAgain, whileOpen, windowClosed } from '@/global/visit/while-open'

export interface LoaderSettings<T> extends Pick<
  SendOptions,
  'method' | 'cache' | 'needs' | 'failText' | 'quiet' | 'via'
> {
  /** Takes over a good reply: the first one, and each one that comes when it's read again. */
  take?: (reply: T) => void
  /** Runs after the site has refused and the member has read why. Without it the screen leads back. */
  refused?: () => void
  /** The screen has more to show than this: if the site refuses, it stays open, with "Try again" in this place. */
  isPart?: boolean
  /** Said when it can't be reached, if the screen has no place for "Try again". */
  lostText?: English
  /**
   * For what the member changes from the first reply on, as in a form: it's never read again by itself. A function
   * tells whether that has begun.
   */
  once?: boolean | (() => boolean)
}

/** A tap on any "Try again" brings all that the screen lacks: a list may stand there without the name of what it's about. */
export const triesAgain = createEvent()

/**
 * Something that a screen shows once the site has sent it. Until then `Loaded` draws grey shapes, and "Try again" if it
 * didn't come. After the member has changed something it's read again in place, as `changes.ts` tells; with
 * `cache: false` also each time that the member comes back to it.
 *
 *     readonly loader = new Loader('goal/goalItem', { iGoalId }, { take: reply => this.item.merge(reply) })
 *     <Loaded :by="vm.loader">…</Loaded>
 */
export class Loader<T = Reply> extends BaseController {
  isReady = false
  /** It didn't come: the member can try again. */
  isLost = false
  isAsking = false
  reply?: T
  /** The site no longer has it, and the member knows. */
  protected isDeleted = false
  private asking?: Promise<void>
  private readonly reading = new Reading(
    this.readAgain,
    () => this.isReady && !this.closed && !this.isDeleted && !this.isFinal(),
  )

  constructor(
    private readonly api: string,
    private readonly data: object | undefined = undefined,
    private readonly settings: LoaderSettings<T> = {},
  ) {
    super()
    void this.load()
    onSeenAgain(async isOld => {
      if (this.isReady) return this.renew(isOld || this.settings.cache === false)
      const { asking } = this
      await asking
      // What was asked for before may still have got lost.
      if (!asking || this.isReady || this.isLost) await this.renew()
    })
    // Lists take over by themselves what is made in their windows: read again, they might put it elsewhere.
    whileOpen(() => windowClosed.add(() => void (this.isReady && this.renew())))
    onGone(triesAgain.add(() => void (this.isLost && !this.closed && this.load())))
  }

  /** The first load, and what "Try again" does. */
  load(): Promise<void> {
    const { lostText } = this.settings
    const lost = () => {
      this.isLost = true
      if (lostText && !this.closed) void $modal.alert(t(lostText))
    }
    // What has come may have lacked something: then the same must not come again out of the cache.
    const cache = this.isLost ? false : this.settings.cache
    const { once, refused = this.giveUp } = this.settings
    return this.ask({ lost, cache, waitsForChanges: !!once }, () => this.isLost || refused())
  }

  /** Asks the site again at the member's wish. If that fails, what is shown stays. */
  refresh(): Promise<void> {
    return this.isReady ? this.ask({ cache: false }) : this.load()
  }

  /** Asks the site again if it didn't come, if it's old, or if the member has changed something since. */
  renew(isOld = false): Promise<void> {
    return this.isReady ? this.reading.reopen(isOld) : this.load()
  }

  /** Others may have deleted a thing: then the member reads so, and still has what they were writing about it. */
  private async readAgain(): Promise<void> {
    const { needs, isPart } = this.settings
    const isThing = !!needs && !isPart
    let isLost = false
    const lost = () => (isLost = true)
    await this.ask({ quiet: !isThing, lost }, () => (this.isDeleted = isThing && !isLost))
  }

  private isFinal(): boolean {
    const { once } = this.settings
    return typeof once === 'function' ? once() : !!once
  }

  /** `failed` runs if nothing has come, and the member is still here. */
  private ask(options: SendOptions, failed: () => unknown = () => {}): Promise<void> {
    return (this.asking ??= this.run(options, failed).finally(() => (this.asking = undefined)))
  }

  private async run(options: SendOptions, failed: () => unknown): Promise<void> {
    const begun = getVersion()
    this.isLost = false
    const settings = {
      ...({ method: 'get', kind: 'load', busy: 'isAsking', toast: false } as const),
      ...this.settings,
      ...options,
    }
    const reply = await readKept(() => this.send<T>(this.api, this.data, settings))
    if (reply) this.show(reply, options.waitsForChanges === false ? begun : getVersion())
    else if (!this.closed) failed()
  }

  private show(reply: T, version: number): void {
    try {
      this.reply = reply
      this.settings.take?.(reply)
      this.isReady = true
      this.isDeleted = false
      this.reading.shows(version)
    } catch (error) {
      // The reply lacks something that the screen can't do without.
      console.error(error)
      this.isLost = !this.isReady
    }
  }

  private giveUp(): void {
    if (this.settings.isPart || !$history.hasPrev()) this.isLost = true
    else this.goBack()
  }
}
