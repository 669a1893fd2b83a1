import { $modal } from '@/global/dialog/modal'
import { createEvent } from '@/global/events'
import { type English, t } from '@/global/language/language'
import { AutoReload } from '@/global/request/auto-reload'
import {
  visibleDataOutdated,
  getDataVersion,
  loadAfterChanges,
  markAllOutdated,
  screenOutdated,
} from '@/global/request/changes'
import { $http2, type HttpSettings } from '@/global/request/http2'
import { withoutSetupWarning } from '@/global/request/reload-check'
import { HttpError, Refusal, type Reply } from '@/global/request/reply'
import { getErrorMessage } from '@/global/request/send'
import { $history } from '@/global/navigation/router'
import { BaseController } from '../base-controller'
import { onDestroyed, onAnyReturn, whileScreenOpen } from '@/global/visit/while-open'

export interface LoaderSettings<T> extends Pick<HttpSettings, 'cache' | 'replyNeeds'> {
  method?: 'get' | 'post'
  /** Loads in another way than with one plain request, for example with several requests by `$http2`. */
  request?: (data?: any) => Promise<unknown>
  /** Called with each successful response, also after a reload. */
  onReply?: (reply: T) => void
  /** Called if the server refuses the first load, together with an alert that says why. By default the app goes back. */
  onRefusal?: () => void
  /** If the server refuses the first load, the screen stays open, with "Try again" in the place of this data. */
  staysOnRefusal?: boolean
  /** An alert for when the server can't be reached, for screens without a place for "Try again". */
  unreachableText?: English
  /** The error message if the server refuses without a reason, or if a refresh fails. */
  failText?: English
  /** Shows no alerts, because the screen can do without this data, or shows in its own way that the data is missing. */
  quiet?: boolean
  /** Called before each automatic reload. Returns true to prevent it, for example because the member is editing the data. */
  skipsReload?: () => boolean
}

interface Attempt {
  cache?: boolean
  /** Waits until the member's pending changes have ended, so that the response contains them. */
  waitsForChanges?: boolean
  /** Called if the request fails, unless the member has left the screen. */
  onError: (error: unknown) => void
}

/**
 * Emitted when the member taps "Try again". Then everything that has failed to load on the screen is requested again, for
 * example a group's name as well as the list of its members.
 */
export const retryTapped = createEvent()

/**
 * Loads the data that a screen shows. Meanwhile `Loaded` draws a placeholder, and "Try again" if it fails. The data is
 * reloaded in place after the member has changed something (see `changes.ts`), and with `cache: false` also each time that
 * the member comes back to the screen.
 *
 *     readonly loader = new Loader('goal/goalItem', { iGoalId }, { onReply: reply => this.item.replaceFields(reply) })
 *     <Loaded :by="vm.loader">…</Loaded>
 */
export class Loader<T = Reply> extends BaseController {
  isReady = false
  /** The error after a failed load, if the member can try again. */
  error?: unknown
  isLoading = false
  reply?: T
  /** The member has deleted what this loads, so it isn't reloaded any more. */
  protected isDeleted = false
  private pending?: Promise<void>
  private readonly autoReload = new AutoReload({
    reload: this.reloadInBackground,
    canReload: this.canReload,
    onRefusal: this.alertRefusedReload,
  })

  constructor(
    private readonly api: string,
    private readonly data: object | undefined = undefined,
    private readonly settings: LoaderSettings<T> = {},
  ) {
    super()
    void this.load()
    // Called when the member comes back to the screen or the app, and when the network is back.
    onAnyReturn(async wasOffline => {
      const firstLoad = !this.isReady && this.pending
      await firstLoad
      // The first load may have been lost while the phone slept. Then it's sent again.
      if (!firstLoad || this.error instanceof HttpError)
        await this.reloadIfOutdated(wasOffline || this.settings.cache === false)
    })
    const reload = () => {
      if (this.isReady) void this.reloadIfOutdated()
    }
    const retry = () => {
      if (this.hasLoadFailed && !this.closed) void this.load()
    }
    whileScreenOpen(() => screenOutdated.add(reload))
    whileScreenOpen(() => visibleDataOutdated.add(reload))
    onDestroyed(retryTapped.add(retry))
  }

  get hasLoadFailed(): boolean {
    return !!this.error
  }

  /** Loads for the first time, or after a tap on "Try again". If the server refuses, this may close the screen. */
  load(): Promise<void> {
    // After a failure, the cache may hold the incomplete response that has caused it.
    const cache = this.hasLoadFailed ? false : this.settings.cache
    // Other data loads at once, and again after a pending change. With `skipsReload`, the second load might be skipped, so the
    // first one waits for the change.
    const waitsForChanges = !!this.settings.skipsReload
    this.error = undefined
    return this.startAttempt({ cache, waitsForChanges, onError: this.showLoadError })
  }

  private showLoadError(error: unknown): void {
    const { staysOnRefusal, unreachableText, onRefusal } = this.settings
    if (!(error instanceof Refusal)) {
      // An automatic retry keeps the old error until it succeeds. If it fails, too, the member has already read this.
      if (unreachableText && !this.hasLoadFailed) void $modal.alert(t(unreachableText))
      this.error = error
      return this.autoReload.markFailed(error)
    }
    // After a lost response, this ends the automatic retries.
    this.error = undefined
    this.alertFailure(error)
    if (onRefusal) onRefusal()
    else if (!staysOnRefusal && $history.hasPrev()) this.goBack()
    else this.error = error
  }

  /** Reloads at the member's request. If that fails, an alert says so, and the old data stays on the screen. */
  async refresh(): Promise<void> {
    if (!this.isReady) return this.load()
    // The response to a pending reload is new enough. But if that fails, there is no alert, so the data is requested again.
    const wasReloading = !!this.pending
    await this.pending
    if (wasReloading && !this.autoReload.isOutdated) return
    await this.startAttempt({ cache: false, waitsForChanges: true, onError: this.alertFailure })
  }

  /**
   * Reloads if the last load has failed or is more than a minute ago, or if the member has changed something since. With
   * `force`, it always reloads.
   */
  reloadIfOutdated(force = false): Promise<void> {
    // Unlike `load`, `autoReload` doesn't repeat an alert each time that a weak network comes and goes.
    const isAutomatic = this.isReady || this.error instanceof HttpError
    return isAutomatic ? this.autoReload.reloadIfOld(force) : this.load()
  }

  /** Reloads in the background, also after a first load without a response. Until that succeeds, "Try again" stays there. */
  private async reloadInBackground(): Promise<void> {
    // If a request is pending, its response may be new enough.
    await this.pending
    if (!this.autoReload.isOutdated) return
    const { cache } = this.settings
    const onError = this.isReady ? this.autoReload.markFailed : this.showLoadError
    await this.startAttempt({ cache, waitsForChanges: true, onError })
  }

  private canReload(): boolean {
    if (this.closed || this.isDeleted) return false
    // After a refused first load, only the member can try again.
    return this.isReady ? !this.settings.skipsReload?.() : this.error instanceof HttpError
  }

  /** Shows an alert if somebody has deleted the item. The screen stays open with what the member was writing there. */
  private alertRefusedReload(refusal: Refusal): void {
    const { replyNeeds, staysOnRefusal } = this.settings
    // With `replyNeeds`, the screen can't do without this data, for example the item that it's about.
    const isEssential = !!replyNeeds && !staysOnRefusal
    // The server may have refused only briefly. So this also marks all data as outdated, which leads to another reload.
    if (isEssential) this.alertFailure(refusal)
  }

  /** If another attempt is pending, waits for that instead of starting a new one. */
  private startAttempt(attempt: Attempt): Promise<void> {
    return (this.pending ??= this.runAttempt(attempt).finally(() => (this.pending = undefined)))
  }

  /** Requests the data without showing it. Throws if that fails. */
  async fetch(cache = this.settings.cache): Promise<T> {
    const { api, data } = this
    const { method = 'get', replyNeeds, request } = this.settings
    const sendRequest = () => (request ? request(data) : $http2[method](api, data, { kind: 'load', cache, replyNeeds }))
    // A screen may create a `Loader` while it's set up. Other requests are reported as a mistake there, because nothing
    // would repeat them when the member comes back.
    const reply = (await withoutSetupWarning(sendRequest)) ?? {}
    return reply as T
  }

  private async runAttempt({ cache, waitsForChanges, onError }: Attempt): Promise<void> {
    const makeRequest = async () => {
      const dataVersion = getDataVersion()
      return { reply: await this.fetch(cache), dataVersion }
    }
    this.isLoading = true
    try {
      const response = waitsForChanges ? loadAfterChanges(makeRequest) : makeRequest()
      const { reply, dataVersion } = await response
      const isEditedMeanwhile = this.isReady && this.settings.skipsReload?.()
      if (!isEditedMeanwhile) this.applyReply(reply, dataVersion)
    } catch (error) {
      if (!(error instanceof Refusal || error instanceof HttpError)) console.error(error)
      if (!this.closed) onError(error)
    } finally {
      this.isLoading = false
    }
  }

  /** Shows an alert. After a refusal, all data of the app also counts as outdated. A `quiet` loader does neither. */
  private alertFailure(error: unknown): void {
    if (this.settings.quiet) return
    // The item was deleted or hidden from this member, but other screens may still show it.
    if (error instanceof Refusal) markAllOutdated()
    void $modal.alert(getErrorMessage(error, this.settings.failText ?? 'Can not load data from server'))
  }

  private applyReply(reply: T, dataVersion: number): void {
    this.reply = reply
    // This throws if the response lacks something that the screen needs.
    this.settings.onReply?.(reply)
    this.isReady = true
    this.error = undefined
    this.autoReload.markDataReplaced(dataVersion)
  }
}
