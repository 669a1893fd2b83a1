import { getCurrentInstance, getCurrentWatcher, shallowReactive } from 'vue'
import { isRecent } from '@/global/device/clock'
import { isInBackgroundOrOffline } from '@/global/device/pace'
import { createEvent } from '@/global/events'
import { HttpError } from './reply'
import { emptyReplyCache } from './reply-cache'

/*
 * Keeps screens up to date with the member's own changes, also screens that had loaded before: a photo that they delete
 * disappears from every list, and a group that they join shows one member more.
 *
 * Each request either reads or changes something: a GET reads and a POST changes, unless its options say otherwise.
 * After a change, outdated data is reloaded and updated in place:
 * - As soon as the server has responded: data that was loading meanwhile, and lists that contain the changed item.
 * - When the member returns to a screen: everything else on it.
 *
 * `Loader` and `ListController` do this by themselves, each with an `AutoReload`.
 */

/** Increases with each change by the member. Data that was requested under an older version may be outdated. */
let currentVersion = 0

/** Loading waits for pending changes, but no longer than this, because an upload can take minutes. */
const LONGEST_WAIT = 3000
/** The changes for which loading waits: for each one a promise that resolves at its end, or after `LONGEST_WAIT`. */
const awaitedChanges = new Set<Promise<unknown>>()

/** The server has accepted a change of this record. */
export const changeDone = createEvent<object>()

/** The server has refused a change of this record or didn't respond. Somebody else may have changed or deleted it. */
export const changeFailed = createEvent<object>()

/**
 * The open screen may be outdated, because a response came late or not at all, or because a notification led here.
 * `Loader` and `ListController` then reload it. Otherwise the member might repeat what is already done.
 */
export const screenOutdated = createEvent()

export const getDataVersion = (): number => currentVersion

/** Marks all data that was loaded so far as outdated. */
export function markAllOutdated(): void {
  currentVersion++
  emptyReplyCache()
}

/** Registers a pending change by the member, so that loading waits for it, and older data counts as outdated. */
export function trackChange<T>(change: Promise<T>): Promise<T> {
  markAllOutdated()
  const response = change.finally(() => {
    markAllOutdated()
    // The change took longer than `LONGEST_WAIT`, so the open screen may have loaded without it.
    if (!awaitedChanges.has(wait)) screenOutdated.emit()
    awaitedChanges.delete(wait)
  })
  const wait = Promise.race([response.catch(() => {}), new Promise(done => setTimeout(done, LONGEST_WAIT))])
  awaitedChanges.add(wait)
  void wait.then(() => awaitedChanges.delete(wait))
  return response
}

/** Whether data that was requested under this version may lack changes that the member has made since. */
export const isOutdated = (dataVersion: number): boolean => awaitedChanges.size > 0 || currentVersion > dataVersion

/** Resolves when no change is pending any more. Waits for each one at most `LONGEST_WAIT`. */
async function waitForChanges(): Promise<void> {
  while (awaitedChanges.size) await Promise.all(awaitedChanges)
}

const MOST_TRIES = 3

/** Waits for pending changes before it calls `load`, and calls it again if the member changes something meanwhile. */
export async function loadFresh<T>(load: () => Promise<T>): Promise<T> {
  for (let tries = 1; ; tries++) {
    await waitForChanges()
    const versionBefore = currentVersion
    const reply = await load()
    if (currentVersion === versionBefore || tries === MOST_TRIES) return reply
  }
}

let isCheckOff = false

/**
 * Logs an error if a component makes a request directly, while it's set up or in a watcher. Nothing would repeat that
 * request, so the screen would still show the old data when the member comes back.
 */
export function checkReload(api: unknown): void {
  if (!isCheckOff && (getCurrentInstance() || getCurrentWatcher()))
    console.error(`Nothing would reload "${api}". Use a Loader or a ListController.`)
}

/** Makes a request without `checkReload`, because the caller repeats it when that's necessary. */
export function withoutReloadCheck<T>(request: () => T): T {
  isCheckOff = true
  try {
    return request()
  } finally {
    isCheckOff = false
  }
}

/**
 * Milliseconds before each retry if the connection failed. Until a retry succeeds, the screen doesn't show the member's
 * last change, so they might make it again.
 */
const RETRY_DELAYS = [4000, 10_000, 30_000]

/** Replaces the version of data that must be reloaded in any case. */
const OUTDATED = -1

/** Data older than this is reloaded when the member returns to its screen, because others may have changed it. */
const OLD_AFTER = 60_000

/** Each `AutoReload` that is loading at the moment, also those of other screens. */
const runningReloads = shallowReactive(new Set<AutoReload>())

/** Whether data on the open screen is being reloaded. Meanwhile the old data shows, and `Page` draws a progress bar. */
export const isScreenReloading = (): boolean => [...runningReloads].some(reload => reload.isOpen())

/**
 * Reloads the data on a screen when it's outdated. The owner of the data, such as a `Loader`, passes the function that
 * reloads it. It also calls `markReplaced` or `markExtended` each time that it has loaded something.
 */
export class AutoReload {
  /** The version under which the oldest part of the data was requested. */
  private dataVersion = 0
  private loadedAt = 0
  private running?: Promise<void>
  /** Whether the connection has failed during the last reload. */
  private needsRetry = false
  /** The number of retries since the last reload that succeeded. */
  private retries = 0

  /** `reload` runs in the background. If it fails, it must call `markFailed`, and show no error. */
  constructor(
    private readonly reload: (version: number) => Promise<unknown>,
    readonly isOpen: () => boolean,
  ) {}

  /** Whether the data may lack changes that the member has made since it was loaded. */
  get isOutdated(): boolean {
    return isOutdated(this.dataVersion)
  }

  /** To be called when all data was replaced. Reloads it if the member has changed something since it was requested. */
  markReplaced(dataVersion: number): void {
    this.dataVersion = dataVersion
    this.loadedAt = Date.now()
    void this.reloadIfOutdated()
  }

  /** To be called when data was added, such as the next page of a list. Reloads everything if a part is outdated. */
  markExtended(dataVersion: number): void {
    this.dataVersion = Math.min(this.dataVersion, dataVersion)
    void this.reloadIfOutdated()
  }

  /** To be called when `reload` has failed. Only a failed connection leads to a retry, and not a refusal. */
  markFailed(error: unknown): void {
    if (error instanceof HttpError) this.needsRetry = true
  }

  /** Reloads the data if the member has changed something since. Resolves once the screen shows the result. */
  async reloadIfOutdated(): Promise<void> {
    if (this.isOutdated) this.running ??= this.runReload().finally(() => (this.running = undefined))
    await this.running
  }

  /** Like `reloadIfOutdated`, but also reloads data that is more than a minute old. With `force`, it always reloads. */
  reloadIfOld(force: boolean): Promise<void> {
    if (force || !isRecent(this.loadedAt, OLD_AFTER)) this.dataVersion = OUTDATED
    return this.reloadIfOutdated()
  }

  private async runReload(): Promise<void> {
    this.needsRetry = false
    let requestedVersion: number
    do {
      await waitForChanges()
      // Checked only now, because the member may have been opening or leaving the screen when this was called.
      if (!this.isOpen()) return
      requestedVersion = currentVersion
      // By now the data may have been replaced in another way, for example by a refresh.
      if (this.isOutdated) {
        runningReloads.add(this)
        await this.reload(requestedVersion).finally(() => runningReloads.delete(this))
      }
      // Not `this.isOutdated`, because that stays true if the reload has failed.
    } while (isOutdated(requestedVersion))
    if (this.needsRetry) this.scheduleRetry()
    else this.retries = 0
  }

  private scheduleRetry(): void {
    // All data counts as outdated, even if some pages of a list have loaded.
    this.dataVersion = OUTDATED
    const pause = RETRY_DELAYS[this.retries]
    // After the last retry, the next reload comes when the member returns to the screen.
    if (!pause) {
      this.retries = 0
      return
    }
    this.retries++
    setTimeout(() => {
      if (!isInBackgroundOrOffline()) void this.reloadIfOutdated()
    }, pause)
  }
}
