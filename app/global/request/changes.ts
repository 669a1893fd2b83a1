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
let version = 0

/** Loading waits for pending changes, but no longer than this, because an upload can take minutes. */
const LONGEST_WAIT = 3000
/** One promise for each pending change. It resolves when the change has ended, or after `LONGEST_WAIT`. */
const pendingChanges = new Set<Promise<unknown>>()

/** The server has accepted a change of this record. */
export const changeDone = createEvent<object>()

/** The server has refused a change of this record or didn't respond. Somebody else may have changed or deleted it. */
export const changeFailed = createEvent<object>()

/**
 * The open screen may be outdated, because a response came late or not at all, or because a notification led here.
 * `Loader` and `ListController` then reload it. Otherwise the member might repeat what is already done.
 */
export const screenOutdated = createEvent()

export const getDataVersion = (): number => version

/** Marks all data that was loaded so far as outdated. */
export function markAllOutdated(): void {
  version++
  emptyReplyCache()
}

/** Registers a pending change by the member, so that loading waits for it, and older data counts as outdated. */
export function trackChange<T>(change: Promise<T>): Promise<T> {
  markAllOutdated()
  const response = change.finally(() => {
    markAllOutdated()
    const wasAwaited = pendingChanges.delete(wait)
    // The change took longer than `LONGEST_WAIT`, so the open screen may have loaded without it.
    if (!wasAwaited) screenOutdated.emit()
  })
  const wait = Promise.race([response.catch(() => {}), new Promise(done => setTimeout(done, LONGEST_WAIT))])
  pendingChanges.add(wait)
  void wait.then(() => pendingChanges.delete(wait))
  return response
}

/** Whether data that was requested under this version may lack changes that the member has made since. */
export const isOutdated = (dataVersion: number): boolean => pendingChanges.size > 0 || version > dataVersion

/** Resolves when no change is pending any more. Waits for each one at most `LONGEST_WAIT`. */
async function waitForChanges(): Promise<void> {
  while (pendingChanges.size) await Promise.all(pendingChanges)
}

const MOST_TRIES = 3

/** Waits for pending changes before it calls `load`, and calls it again if the member changes something meanwhile. */
export async function loadFresh<T>(load: () => Promise<T>): Promise<T> {
  for (let tries = 1; ; tries++) {
    await waitForChanges()
    const startVersion = version
    const reply = await load()
    if (version === startVersion || tries === MOST_TRIES) return reply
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

/** Older than the version of any data, so what has it is reloaded in any case. */
const OUTDATED = -1

/** Data older than this is reloaded when the member returns to its screen, because others may have changed it. */
const OLD_AFTER = 60_000

/** Contains a function for each reload that is running. The function returns whether the screen of the data is open. */
const runningReloads = shallowReactive(new Set<() => boolean>())

/** Whether data on the open screen is being reloaded. Meanwhile the old data shows, and `Page` draws a progress bar. */
export const isScreenReloading = (): boolean => [...runningReloads].some(isOpen => isOpen())

/**
 * Reloads the data on a screen when it's outdated. The owner of the data, such as a `Loader`, passes the function that
 * reloads it. It also calls `markReplaced` or `markExtended` each time that it has loaded something.
 */
export class AutoReload {
  /** The version under which the oldest part of the data was requested. */
  private version = 0
  private loadedAt = 0
  private running?: Promise<void>
  /** How many times in a row the connection has failed. */
  private failures = 0
  private hasFailed = false

  /** `reload` runs in the background. If it fails, it must call `markFailed`, and show no error. */
  constructor(
    private readonly reload: (version: number) => Promise<unknown>,
    private readonly isOpen: () => boolean,
  ) {}

  /** Whether the data may lack changes that the member has made since it was loaded. */
  get isOutdated(): boolean {
    return isOutdated(this.version)
  }

  /** To be called when all data was replaced. Reloads it if the member has changed something since it was requested. */
  markReplaced(dataVersion: number): void {
    this.version = dataVersion
    this.loadedAt = Date.now()
    void this.reloadIfOutdated()
  }

  /** To be called when data was added, such as the next page of a list. Reloads everything if a part is outdated. */
  markExtended(dataVersion: number): void {
    this.version = Math.min(this.version, dataVersion)
    void this.reloadIfOutdated()
  }

  /** To be called when `reload` has failed. Only a failed connection leads to a retry, and not a refusal. */
  markFailed(error: unknown): void {
    this.hasFailed ||= error instanceof HttpError
  }

  /** Reloads the data if the member has changed something since. Resolves once the screen shows the result. */
  async reloadIfOutdated(): Promise<void> {
    if (this.isOutdated) this.running ??= this.runReload().finally(() => (this.running = undefined))
    await this.running
  }

  /** Like `reloadIfOutdated`, but also reloads data that is more than a minute old. With `force`, it always reloads. */
  reloadIfOld(force: boolean): Promise<void> {
    if (force || !isRecent(this.loadedAt, OLD_AFTER)) this.version = OUTDATED
    return this.reloadIfOutdated()
  }

  private async runReload(): Promise<void> {
    this.hasFailed = false
    let dataVersion = this.version
    while (isOutdated(dataVersion)) {
      await waitForChanges()
      // Checked only now, because the member may have been just opening or leaving the screen when the reload was requested.
      if (!this.isOpen()) return
      dataVersion = version
      // The data was replaced in another way meanwhile, for example by a refresh.
      if (!this.isOutdated) continue
      runningReloads.add(this.isOpen)
      await this.reload(dataVersion).finally(() => runningReloads.delete(this.isOpen))
    }
    if (this.hasFailed) this.scheduleRetry()
    else this.failures = 0
  }

  private scheduleRetry(): void {
    // All data counts as outdated, even if some pages of a list have loaded.
    this.version = OUTDATED
    const pause = RETRY_DELAYS[this.failures]
    // After the last retry, the next reload comes when the member returns to the screen.
    if (!pause) {
      this.failures = 0
      return
    }
    this.failures++
    setTimeout(() => {
      if (!isInBackgroundOrOffline()) void this.reloadIfOutdated()
    }, pause)
  }
}
