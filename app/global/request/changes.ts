import { getCurrentInstance, getCurrentWatcher, shallowReactive } from 'vue'
import { isRecent } from '@/global/device/clock'
import { isInactive } from '@/global/device/pace'
import { createEvent } from '@/global/events'
import { HttpError } from './reply'
import { emptyReplyCache } from './reply-cache'

/*
 * Keeps screens up to date with the member's own changes, also screens that had loaded before: a photo that they delete
 * disappears from every list, and a group that they join shows one member more.
 *
 * Each request either reads or changes something: a GET reads and a POST changes, unless its options say otherwise.
 * After a change, old data is read again and replaced in place:
 * - As soon as the server has responded: what was loading meanwhile, and lists that contain the changed item.
 * - When the member returns to a screen: everything else on it.
 *
 * `Loader` and `ListController` do this by themselves, each with a `Reading`.
 */

/** Increases with each change by the member. Data that was read under an older version may be outdated. */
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
 * `Loader` and `ListController` then read it again, or else the member might repeat what is already done.
 */
export const screenOutdated = createEvent()

export const getDataVersion = (): number => version

/** Marks everything that was read so far as outdated. */
export function markAllOutdated(): void {
  version++
  emptyReplyCache()
}

/** Registers a pending change by the member, so that loading waits for it, and older data counts as outdated. */
export function trackChange<T>(change: Promise<T>): Promise<T> {
  markAllOutdated()
  const answer = change.finally(() => {
    markAllOutdated()
    // The change took longer than `LONGEST_WAIT`, so the open screen may have been read without it.
    if (!pendingChanges.delete(wait)) screenOutdated.emit()
  })
  const wait = Promise.race([answer.catch(() => {}), new Promise(done => setTimeout(done, LONGEST_WAIT))])
  pendingChanges.add(wait)
  void wait.then(() => pendingChanges.delete(wait))
  return answer
}

/** Whether data that was read under this version may lack changes that the member has made since. */
export const isOutdated = (readVersion: number): boolean => pendingChanges.size > 0 || version > readVersion

/** Resolves when no change is pending any more. Waits for each one at most `LONGEST_WAIT`. */
async function waitForChanges(): Promise<void> {
  while (pendingChanges.size) await Promise.all(pendingChanges)
}

const MOST_TRIES = 3

/** Waits for pending changes before it reads, and reads again if the member changes something meanwhile. */
export async function readFresh<T>(read: () => Promise<T>): Promise<T> {
  for (let tries = 1; ; tries++) {
    await waitForChanges()
    const startVersion = version
    const reply = await read()
    if (version === startVersion || tries === MOST_TRIES) return reply
  }
}

/** True while `Loader` or `ListController` starts a request. */
let isRenewable = false

/**
 * For `Loader` and `ListController`, which renew their data themselves. Their requests may start while a component is
 * set up, so `reportIfNeverRenewed` ignores those that `read` starts.
 */
export function readRenewable<T>(read: () => T): T {
  isRenewable = true
  try {
    return read()
  } finally {
    isRenewable = false
  }
}

/**
 * Logs an error if a component makes a request directly, while it's set up or in a watcher. Nothing would repeat that
 * request, so the screen would still show the old data when the member comes back.
 */
export function reportIfNeverRenewed(api: unknown): void {
  if (!isRenewable && (getCurrentInstance() || getCurrentWatcher()))
    console.error(`Nobody reads "${api}" again: a Loader or a ListController must ask for it.`)
}

/**
 * Milliseconds before each retry if the connection failed. Until a retry succeeds, the screen doesn't show the member's
 * last change, so they might make it again.
 */
const RETRY_DELAYS = [4000, 10_000, 30_000]

/** Data older than this is read again when the member returns to its screen, because others may have changed it. */
const OLD_AFTER = 60_000

/** One function for each `Reading` that is reading its data again. It returns whether the screen of the data is open. */
const renewals = shallowReactive(new Set<() => boolean>())

/** Whether the open screen is reading data again. Meanwhile it shows the old data, and `Page` draws a progress bar. */
export const isRenewing = (): boolean => [...renewals].some(isOpen => isOpen())

/**
 * Finds out when the data on a screen is outdated, and has it read again. The owner of the data, such as a `Loader`,
 * passes the function that does this, and reports each time that it has read something.
 */
export class Reading {
  /** The version under which the oldest part of the data was read. */
  private version = 0
  private readAt = 0
  private renewal?: Promise<void>
  /** How many times in a row the connection has failed. */
  private failures = 0
  private hasFailed = false

  /** `readAgain` runs in the background. If the connection fails, it must call `markFailed`, and show no error. */
  constructor(
    private readonly readAgain: (version: number) => Promise<unknown>,
    private readonly isOpen: () => boolean,
  ) {}

  /** Whether the data may lack changes that the member has made since. */
  get isOld(): boolean {
    return isOutdated(this.version)
  }

  /** To be called when the data was replaced. All of the new data was read under this version. */
  markReplaced(readVersion: number): void {
    this.version = readVersion
    this.readAt = Date.now()
    void this.renew()
  }

  /** To be called when data was added, such as the next page of a list. */
  markExtended(readVersion: number): void {
    this.version = Math.min(this.version, readVersion)
    void this.renew()
  }

  /**
   * To be called when `readAgain` has failed. It's retried only if the connection was the reason, not after a refusal.
   */
  markFailed(error: unknown): void {
    this.hasFailed ||= error instanceof HttpError
  }

  /** Reads the data again if it's outdated. Resolves once the screen shows the result. */
  async renew(): Promise<void> {
    if (this.isOld) this.renewal ??= this.readUntilCurrent().finally(() => (this.renewal = undefined))
    await this.renewal
  }

  /** Like `renew`, but also if the data is more than a minute old, and always if `isOld`. */
  renewIfOld(isOld: boolean): Promise<void> {
    if (isOld || !isRecent(this.readAt, OLD_AFTER)) this.version = -1
    return this.renew()
  }

  private async readUntilCurrent(): Promise<void> {
    this.hasFailed = false
    let readVersion = this.version
    while (isOutdated(readVersion)) {
      await waitForChanges()
      // Checked only now: when `renew` was called, the member may have been just opening or leaving the screen.
      if (!this.isOpen()) return
      readVersion = version
      // Something else, such as a refresh, has renewed the data meanwhile.
      if (!this.isOld) continue
      renewals.add(this.isOpen)
      await this.readAgain(readVersion).finally(() => renewals.delete(this.isOpen))
    }
    // After a failure all data counts as outdated, even if some pages of a list have loaded.
    if (this.hasFailed) this.version = -1
    const pause = this.hasFailed && RETRY_DELAYS[this.failures++]
    if (pause) setTimeout(() => isInactive() || this.renew(), pause)
    else this.failures = 0
  }
}
