import { shallowReactive } from 'vue'
import { isRecent } from '@/global/device/clock'
import { isInBackgroundOrOffline } from '@/global/device/pace'
import { $modal } from '@/global/dialog/modal'
import { createEvent } from '@/global/events'
import { t } from '@/global/language/language'
import { getDataVersion, isOutdated, reloadRefused, waitForChanges } from './changes'
import { HttpError, Refusal } from './reply'

/**
 * Milliseconds before each retry if the connection failed. Until a retry succeeds, the screen doesn't show the member's
 * last change, so they might make it again.
 */
const RETRY_DELAYS = [4000, 10_000, 30_000]

/** The last retry of any data. The next one waits for it, because many requests at once would all fail on a bad line. */
let lastRetry = Promise.resolve()

/** Emitted when a retry has succeeded, so that other things can also be loaded again. */
export const retrySucceeded = createEvent()

/** A version older than any other. Data with this version is reloaded in any case. */
const OUTDATED = -1

/** Data older than this is reloaded when the member returns to its screen, because others may have changed it. */
const OLD_AFTER = 60_000

/** The member is told if data older than this can't be reloaded, because they might take it for today's. */
const MISLEADING_AFTER = 3600_000

/** Each `AutoReload` that is loading at the moment, also those of other screens. */
const runningReloads = shallowReactive(new Set<AutoReload>())

/** Whether data on the open screen is being reloaded. Meanwhile the old data shows, and `Page` draws a progress bar. */
export const isScreenReloading = (): boolean => [...runningReloads].some(({ settings }) => settings.canReload())

interface Settings {
  /** Reloads the data in the background. If that fails, it must call `markFailed`, and show no error. */
  reload: (dataVersion: number) => Promise<unknown>
  /** False while the screen is closed, or while its data must not be replaced. */
  canReload: () => boolean
  /** Called if the server refuses a reload, but then not again until one has succeeded. */
  onRefusal: (refusal: Refusal) => void
}

/**
 * Reloads the data on a screen when it's outdated, or if its first load has failed for lack of a connection. The owner of
 * the data, such as a `Loader`, calls `markDataReplaced` each time that it has loaded everything.
 */
export class AutoReload {
  /** The version under which the data was requested. */
  private dataVersion = 0
  private loadedAt = 0
  private running?: Promise<void>
  private isRefused = false
  private retryTimer?: ReturnType<typeof setTimeout>
  /** The number of retries since the last success. */
  private retries = 0

  constructor(readonly settings: Settings) {}

  /** Whether the data may lack changes that the member has made since it was loaded. */
  get isOutdated(): boolean {
    return isOutdated(this.dataVersion)
  }

  /** To be called when all data was replaced. Reloads it if the member has changed something since it was requested. */
  markDataReplaced(dataVersion: number): void {
    this.dataVersion = dataVersion
    this.loadedAt = Date.now()
    this.isRefused = false
    if (this.retries) retrySucceeded.emit()
    this.retries = 0
    void this.reloadIfOutdated()
  }

  /** To be called when the data couldn't be loaded. Only a failed connection leads to a retry, and not a refusal. */
  readonly markFailed = (error: unknown): void => {
    if (error instanceof HttpError) {
      if (!this.retries) this.warnOfOldData()
      this.scheduleRetry()
    }
    if (error instanceof Refusal && !this.isRefused) {
      this.isRefused = true
      this.settings.onRefusal(error)
      reloadRefused.emit()
    }
  }

  private warnOfOldData(): void {
    const isOld = this.loadedAt > 0 && !isRecent(this.loadedAt, MISLEADING_AFTER)
    if (isOld) void $modal.toast(t('Can not load data from server'))
  }

  /** Reloads the data if the member has changed something since. Resolves once the screen shows the result. */
  readonly reloadIfOutdated = async (): Promise<void> => {
    if (this.isOutdated) this.running ??= this.runReload().finally(() => (this.running = undefined))
    await this.running
  }

  /** Like `reloadIfOutdated`, but also reloads data that is more than a minute old. With `force`, it always reloads. */
  reloadIfOld(force: boolean): Promise<void> {
    if (force || !isRecent(this.loadedAt, OLD_AFTER)) this.dataVersion = OUTDATED
    return this.reloadIfOutdated()
  }

  private async runReload(): Promise<void> {
    const { reload, canReload } = this.settings
    let requestedVersion: number
    do {
      await waitForChanges()
      // Checked only now, because the member may have been opening or leaving the screen when this was called.
      if (!canReload()) return
      requestedVersion = getDataVersion()
      // By now the data may have been replaced in another way, for example by a refresh.
      if (this.isOutdated) {
        runningReloads.add(this)
        await reload(requestedVersion).finally(() => runningReloads.delete(this))
      }
      // Not `this.isOutdated`, because that stays true if the reload has failed.
    } while (isOutdated(requestedVersion))
  }

  /** Reloads everything later, because the connection has failed. After the last retry, waits for the member's return. */
  private scheduleRetry(): void {
    // All data counts as outdated, even if some pages of a list have loaded.
    this.dataVersion = OUTDATED
    if (this.retryTimer) return
    const delay = RETRY_DELAYS[this.retries]
    if (!delay) return void (this.retries = 0)
    this.retries++
    this.retryTimer = setTimeout(() => {
      this.retryTimer = undefined
      // Later, the member's return reloads the data. If that fails, they must be told again that it's old.
      if (isInBackgroundOrOffline()) this.retries = 0
      else lastRetry = lastRetry.then(this.reloadIfOutdated).catch(console.error)
    }, delay)
  }
}
