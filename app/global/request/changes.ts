import { emptyReplyCache } from './reply-cache'

/*
 * What the member did is on the screen. For that, a request either reads (a cached GET, `isLoad`, `isPoll`) or it changes
 * something, and there is nothing else to say about it. What comes is shown at once, by `Loader` and `ListController`. Where
 * a change was on its way meanwhile, or comes later, it's read again in place: after the site's answer, or when one comes back
 * to the screen. `Reading` sees to that.
 */

/** Goes up whenever the site may have changed: nothing that was read before is sure to hold. */
let version = 0
const unanswered = new Set<Promise<unknown>>()
/** What a load waits for: nothing older than three seconds, for an upload may take minutes. */
const recent = new Set<Promise<unknown>>()

export const getVersion = (): number => version

export function outdate(): void {
  version++
  emptyReplyCache()
}

/** Follows something that the member changes, from its sending to its answer. */
export function trackChange<T>(change: Promise<T>): Promise<T> {
  outdate()
  const answer = change.finally(() => {
    outdate()
    unanswered.delete(answer)
  })
  unanswered.add(answer)
  const wait = Promise.race([answer.catch(() => {}), new Promise(done => setTimeout(done, 3000))])
  recent.add(wait)
  void wait.then(() => recent.delete(wait))
  return answer
}

/** Whether what was read then may lack something that the member has done, or show what is gone. */
export const isOutdated = (then: number): boolean => unanswered.size > 0 || version > then

/** Ends once the site has answered all that the member has done so far. */
const allAnswered = (): Promise<unknown> => Promise.allSettled(unanswered)

/** Reads what holds all that the member has just done: it waits for that, and is read again where they did more meanwhile. */
export async function readFresh<T>(read: () => Promise<T>): Promise<T> {
  for (let tries = 1; ; tries++) {
    while (recent.size) await Promise.all(recent)
    const begun = version
    const reply = await read()
    if (version === begun || tries === 3) return reply
  }
}

/** What a screen shows of the site. */
export class Reading {
  /** It holds whatever the member had changed by then. */
  private version = 0
  private running?: Promise<void>

  /** `again` reads it once more, and nobody has asked for that: it fails without a word. */
  constructor(
    private readonly again: (version: number) => Promise<unknown>,
    private readonly isOpen: () => boolean,
  ) {}

  /** What was read at that time is on the screen. */
  shows(then: number): void {
    this.version = then
    void this.renew()
  }

  /** More has come beside it, as the next page of a list does. */
  adds(then: number): void {
    this.shows(Math.min(this.version, then))
  }

  /** Reads again what the member has changed since; `anyway`: also what others have. Ends once it's on the screen. */
  async renew(anyway = false): Promise<void> {
    if (anyway) this.version = -1
    if (isOutdated(this.version)) this.running ??= this.run().finally(() => (this.running = undefined))
    await this.running
  }

  private async run(): Promise<void> {
    for (let begun = this.version; isOutdated(begun);) {
      await allAnswered()
      // One may just be coming back when it begins: only now it's sure which screen is open.
      if (!this.isOpen()) return
      begun = version
      if (isOutdated(this.version)) await this.again(begun)
    }
  }
}
