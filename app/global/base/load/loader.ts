import { $modal } from '@/global/dialog/modal'
import { createEvent } from '@/global/events'
import { type English, t } from '@/global/language/language'
import {
  getDataVersion,
  screenOutdated,
  markAllOutdated,
  readFresh,
  readRenewable,
  Reading,
} from '@/global/request/changes'
import { $http2, type HttpSettings, inSession } from '@/global/request/http2'
import { Cancelled, HttpError, Refusal, type Reply } from '@/global/request/reply'
import { getErrorMessage } from '@/global/request/send'
import { $history } from '@/global/navigation/router'
import { BaseController } from '../base-controller'
import { onGone, onReturnOrResume, whileOpen, windowClosed } from '@/global/visit/while-open'

export interface LoaderSettings<T> extends Pick<HttpSettings, 'cache' | 'needs'> {
  method?: 'get' | 'post'
  /** Another way to the site than a plain request, or several requests with `$http2`. */
  via?: (data?: any) => Promise<unknown>
  /** Takes over a good reply: the first one, and each one that comes when it's read again. */
  take?: (reply: T) => void
  /** Runs after the site has refused and the member has read why. Without it the screen leads back. */
  refused?: () => void
  /** The screen has more to show than this: if the site refuses, it stays open, with "Try again" in this place. */
  isPart?: boolean
  /** Said when it can't be reached, if the screen has no place for "Try again". */
  lostText?: English
  /** For when the site refuses without saying why, and when a refresh fails. */
  failText?: English
  /** The screen goes on without it, or shows in its own way that it's missing. */
  quiet?: boolean
  /**
   * For what the member changes from the first reply on, as in a form: it's never read again by itself. A function
   * tells whether that has begun.
   */
  once?: boolean | (() => boolean)
}

interface Attempt {
  cache?: boolean
  /** It's read only after the member's last changes have arrived: nothing reads it again after them. */
  waits?: boolean
  /** Runs if nothing has come, and the member is still here. */
  failed: (error: unknown) => void
}

/** A tap on any "Try again" brings all that the screen lacks: a list may stand there without the name of what it's about. */
export const retryTapped = createEvent()

/**
 * Something that a screen shows once the site has sent it. Until then `Loaded` draws grey shapes, and "Try again" if it
 * didn't come. After the member has changed something it's read again in place, as `changes.ts` tells; with
 * `cache: false` also each time that the member comes back to it.
 *
 *     readonly loader = new Loader('goal/goalItem', { iGoalId }, { take: reply => this.item.renew(reply) })
 *     <Loaded :by="vm.loader">…</Loaded>
 */
export class Loader<T = Reply> extends BaseController {
  isReady = false
  /** Why it didn't come, if the member can try again. */
  error?: unknown
  isLoading = false
  reply?: T
  /** The member has deleted it. */
  protected isDeleted = false
  /** The member knows that the site refuses to send it again. */
  private isRefused = false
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
    onReturnOrResume(async isOld => {
      if (this.isReady) return this.renew(isOld || this.settings.cache === false)
      const { asking } = this
      await asking
      // What was asked for before may still have got lost.
      if (!asking || this.isReady || this.isLost) await this.renew()
    })
    const renew = () => void (this.isReady && this.renew())
    // Lists don't listen to this: they take over what is made in their windows, and read again might put it elsewhere.
    whileOpen(() => windowClosed.add(renew))
    whileOpen(() => screenOutdated.add(renew))
    onGone(retryTapped.add(() => void (this.isLost && !this.closed && this.load())))
  }

  get isLost(): boolean {
    return !!this.error
  }

  /** The first load, and what "Try again" does. */
  load(): Promise<void> {
    const { isPart, lostText, once, refused } = this.settings
    // What has come may have lacked something: then the same must not come again out of the cache.
    const cache = this.isLost ? false : this.settings.cache
    const failed = (error: unknown) => {
      const isRefused = error instanceof Refusal
      if (isRefused) this.tell(error)
      else if (lostText) void $modal.alert(t(lostText))
      if (isRefused && refused) refused()
      else if (isRefused && !isPart && $history.hasPrev()) this.goBack()
      else this.error = error
    }
    return this.ask({ cache, waits: !!once, failed })
  }

  /** Asks the site again at the member's wish. If that fails, what is shown stays. */
  refresh(): Promise<void> {
    return this.isReady ? this.ask({ cache: false, waits: true, failed: this.tell }) : this.load()
  }

  /** Asks the site again if it didn't come, if it's old, or if the member has changed something since. */
  renew(isOld = false): Promise<void> {
    return this.isReady ? this.reading.renewIfOld(isOld) : this.load()
  }

  /** Others may have deleted a thing: then the member reads so, and still has what they were writing about it. */
  private async readAgain(): Promise<void> {
    // What is on its way may bring it, but may also have begun too early, and be shown just now.
    await this.asking
    if (!this.reading.isOld) return
    const { cache, needs, isPart } = this.settings
    const failed = (error: unknown) => {
      this.reading.markFailed(error)
      if (!needs || isPart || !(error instanceof Refusal)) return
      // What was told is read once more: the site may have refused it only for a moment.
      if (!this.isRefused) this.tell(error)
      this.isRefused = true
    }
    await this.ask({ cache, waits: true, failed })
  }

  private isFinal(): boolean {
    const { once } = this.settings
    return typeof once === 'function' ? once() : !!once
  }

  private ask(attempt: Attempt): Promise<void> {
    return (this.asking ??= this.run(attempt).finally(() => (this.asking = undefined)))
  }

  private async run({ cache, waits, failed }: Attempt): Promise<void> {
    const { api, data } = this
    const {
      method = 'get',
      needs,
      via = () => $http2[method](api, data, { kind: 'load', cache, needs }),
    } = this.settings
    let version = 0
    const read = () => {
      version = getDataVersion()
      return readRenewable(() => via(data))
    }
    this.error = undefined
    this.isLoading = true
    try {
      const reply = (await inSession(waits ? readFresh(read) : read())) ?? {}
      // The member may have begun to change it meanwhile.
      if (!this.isReady || !this.isFinal()) this.show(reply as T, version)
    } catch (error) {
      if (error instanceof Cancelled) return
      if (!(error instanceof Refusal || error instanceof HttpError)) console.error(error)
      if (!this.closed) failed(error)
    } finally {
      this.isLoading = false
    }
  }

  private tell(error: unknown): void {
    if (this.settings.quiet) return
    // What the app was still showing is gone, or no longer for this member.
    if (error instanceof Refusal) markAllOutdated()
    void $modal.alert(getErrorMessage(error, this.settings.failText ?? 'Can not load data from server'))
  }

  private show(reply: T, version: number): void {
    try {
      this.reply = reply
      this.settings.take?.(reply)
      this.isReady = true
      this.isDeleted = this.isRefused = false
      this.reading.markReplaced(version)
    } catch (error) {
      // The reply lacks something that the screen can't do without.
      console.error(error)
      if (!this.isReady) this.error = error
    }
  }
}
