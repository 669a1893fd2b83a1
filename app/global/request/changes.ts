import { getCurrentInstance, getCurrentWatcher, shallowReactive } from 'vue'
import { isRecent } from '@/global/device/clock'
import { isInactive } from '@/global/device/pace'
import { createEvent } from '@/global/events'
import { HttpError } from './reply'
import { emptyReplyCache } from './reply-cache'

/*
 * What the member did is on the screen, also on those that have loaded before: a photo that they delete is gone from
 * every list, and a group that they join counts one member more.
 *
 * For that, each request either reads or changes something. A GET reads and a POST changes, unless its options say
 * otherwise. What was loading while the member changed something is read again and replaced in place, as soon as the
 * site has answered; so are the lists that have the item in question, and every other screen when the member comes back
 * to it. `Loader` and `ListController` see to it by themselves, each with a `Reading`.
 */

/** Goes up whenever the member changes something. What was read under an older version may no longer hold. */
let version = 0

/** What is read waits for the member's last changes, but not for long: an upload may take minutes. */
const LONGEST_WAIT = 3000
const awaited = new Set<Promise<unknown>>()

/** The site has done what the member wanted with this record. */
export const changeDone = createEvent<object>()

/** The site has refused a change of this record, or didn't answer: others may have changed or deleted it meanwhile. */
export const changeFailed = createEvent<object>()

/**
 * What is on the screen may be old: an answer has come late, or not at all, or a notification has led here. It's read again, or
 * the member would do once more what is done.
 */
export const screenOutdated = createEvent()

export const getDataVersion = (): number => version

export function markAllOutdated(): void {
  version++
  emptyReplyCache()
}

/** Takes note of a change by the member while it's on its way to the site. */
export function trackChange<T>(change: Promise<T>): Promise<T> {
  markAllOutdated()
  const answer = change.finally(() => {
    markAllOutdated()
    // The open screen may have been read without it.
    if (!awaited.delete(wait)) screenOutdated.emit()
  })
  const wait = Promise.race([answer.catch(() => {}), new Promise(done => setTimeout(done, LONGEST_WAIT))])
  awaited.add(wait)
  void wait.then(() => awaited.delete(wait))
  return answer
}

/** Whether something that was read under this version may lack what the member has done since, or show what is gone. */
export const isOutdated = (readVersion: number): boolean => awaited.size > 0 || version > readVersion

async function allArrived(): Promise<void> {
  while (awaited.size) await Promise.all(awaited)
}

const MOST_TRIES = 3

/** Reads only after the member's last changes have arrived, and once more if they have changed something meanwhile. */
export async function readFresh<T>(read: () => Promise<T>): Promise<T> {
  for (let tries = 1; ; tries++) {
    await allArrived()
    const begun = version
    const reply = await read()
    if (version === begun || tries === MOST_TRIES) return reply
  }
}

let isKept = false

/** Reads something for whoever reads it again as well: `Loader` and `ListController`. */
export function readRenewable<T>(read: () => T): T {
  isKept = true
  try {
    return read()
  } finally {
    isKept = false
  }
}

/** What a screen reads by itself, and not after a tap, would stay as it was when the member comes back to it. */
export function checkReader(api: unknown): void {
  if (!isKept && (getCurrentInstance() || getCurrentWatcher()))
    console.error(`Nobody reads "${api}" again: a Loader or a ListController must ask for it.`)
}

/**
 * When it's read once more if it got lost on a bad line, in milliseconds: until then the member misses what they have just
 * done, and may do it again.
 */
const PAUSES = [4000, 10_000, 30_000]

/** What was read longer ago is read again when the member comes back to it: others may have changed it. */
const OLD_AFTER = 60_000

/** What is being read again. Each tells whether its screen is open. */
const renewals = shallowReactive(new Set<() => boolean>())

/** Until it's here, the open screen shows what was before, and `Page` a line that moves. */
export const isRenewing = (): boolean => [...renewals].some(isOpen => isOpen())

/** Something of the site that is on the screen, and stays up to date with what the member does. */
export class Reading {
  /** The oldest version under which a part of it was read. */
  private version = 0
  private readAt = 0
  private renewal?: Promise<void>
  /** How often in a row it got lost. */
  private losses = 0
  private isLost = false

  /** `readAgain` runs without the member having asked for it: where it fails, it must not say so. */
  constructor(
    private readonly readAgain: (version: number) => Promise<unknown>,
    private readonly isOpen: () => boolean,
  ) {}

  /** It may lack what the member has done since, or show what is gone. */
  get isOld(): boolean {
    return isOutdated(this.version)
  }

  /** All of it was read under this version. */
  markReplaced(readVersion: number): void {
    this.version = readVersion
    this.readAt = Date.now()
    void this.renew()
  }

  /** A part was added to it that was read under this version, such as the next page of a list. */
  markExtended(readVersion: number): void {
    this.version = Math.min(this.version, readVersion)
    void this.renew()
  }

  /** To be told when an answer that was to bring it up to date doesn't come. What the site refuses isn't asked for again. */
  markFailed(error: unknown): void {
    this.isLost ||= error instanceof HttpError
  }

  /** Reads it again if the member has changed something since, and ends once the result is on the screen. */
  async renew(): Promise<void> {
    if (this.isOld) this.renewal ??= this.run().finally(() => (this.renewal = undefined))
    await this.renewal
  }

  /** The same if others may have changed it: after a while, or in any case if it `isOld`. */
  renewIfOld(isOld: boolean): Promise<void> {
    if (isOld || !isRecent(this.readAt, OLD_AFTER)) this.version = -1
    return this.renew()
  }

  private async run(): Promise<void> {
    this.isLost = false
    let begun = this.version
    while (isOutdated(begun)) {
      await allArrived()
      // Asked only now: when this began, the member may have been on the way from one screen to another.
      if (!this.isOpen()) return
      begun = version
      // Something else has brought it up to date meanwhile, such as a refresh.
      if (!this.isOld) continue
      renewals.add(this.isOpen)
      await this.readAgain(begun).finally(() => renewals.delete(this.isOpen))
    }
    // Some pages of a list may have come all the same.
    if (this.isLost) this.version = -1
    const pause = this.isLost && PAUSES[this.losses++]
    if (pause) setTimeout(() => isInactive() || this.renew(), pause)
    else this.losses = 0
  }
}
