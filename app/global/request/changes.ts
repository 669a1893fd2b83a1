import { createEvent } from '@/global/events'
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
 * `Loader` and `ListController` do this by themselves, each with an `AutoReload`. This file tells them what is outdated.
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

/** The server has refused to reload what is on the screen. */
export const reloadRefused = createEvent()

/**
 * What the member sees on the open screen may be outdated: a change took long, or was made in a window over the screen.
 * `Loader` and `ListController` then reload it. Otherwise the member might repeat what is already done.
 */
export const visibleDataOutdated = createEvent()

/**
 * The open screen may also lack something new, because a response came after the member had left, or not at all, or because a
 * notification led here. So feeds also add new posts, which push the others down.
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
    const wasAwaited = awaitedChanges.delete(endOrTimeout)
    // If loading no longer waited for this change, the open screen may have loaded without it.
    if (!wasAwaited) visibleDataOutdated.emit()
  })
  const timeout = new Promise(done => setTimeout(done, LONGEST_WAIT))
  const endOrTimeout = Promise.race([response.catch(() => {}), timeout])
  awaitedChanges.add(endOrTimeout)
  void endOrTimeout.then(() => awaitedChanges.delete(endOrTimeout))
  return response
}

/** Whether data that was requested under this version may lack a change that the member has made since, or is making now. */
export const isOutdated = (dataVersion: number): boolean => awaitedChanges.size > 0 || currentVersion > dataVersion

/** Resolves when no change is pending any more. Waits for each one at most `LONGEST_WAIT`. */
export async function waitForChanges(): Promise<void> {
  while (awaitedChanges.size) await Promise.all(awaitedChanges)
}

const MOST_TRIES = 3

/** Waits for pending changes before it calls `load`, and calls it again if the member changes something meanwhile. */
export async function loadAfterChanges<T>(load: () => Promise<T>): Promise<T> {
  for (let tries = 1; ; tries++) {
    await waitForChanges()
    const versionBefore = currentVersion
    const reply = await load()
    if (currentVersion === versionBefore || tries === MOST_TRIES) return reply
  }
}
