import { shallowReactive } from 'vue'
import { NotSent } from '@/global/request/reply'
import { sessionEnds } from '@/global/session/session'

const picks = shallowReactive(new Set<Promise<unknown>>())
// The next member's forms don't wait for it: they may be about to sign in.
sessionEnds.add(() => picks.clear())

/** Takes note of a picture or video that the member has picked, and that takes a moment to be there. */
export function trackPick<T>(pick: Promise<T>): Promise<T> {
  const ended = pick.finally(() => picks.delete(ended))
  picks.add(ended)
  return ended
}

export const isPicking = (): boolean => picks.size > 0

/** A gallery may close without a word. */
const LONGEST_PICK = 60_000

/**
 * For the `data` of an action: ends once all that was picked is in its field. What isn't there after a minute keeps the
 * action from being sent, but not its next try.
 */
export async function waitForPicks(): Promise<void> {
  while (isPicking()) {
    const waited = [...picks]
    const isLate = new Promise(done => setTimeout(done, LONGEST_PICK, true))
    if ((await Promise.race([Promise.allSettled(waited), isLate])) === true) {
      for (const pick of waited) picks.delete(pick)
      throw new NotSent()
    }
    // Whoever has asked for it puts it there right after, or has more to do with it.
    await new Promise(done => setTimeout(done))
  }
}
