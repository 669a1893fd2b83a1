import { shallowReactive } from 'vue'
import { sessionEnds } from '@/global/session/session'

const picks = shallowReactive(new Set<Promise<unknown>>())
// The next member's forms don't wait for it: they may be about to sign in.
sessionEnds.add(() => picks.clear())

/** Takes note of a picture or video that the member has picked, and that takes a moment to be there. */
export function addPick<T>(pick: Promise<T>): Promise<T> {
  const ended = pick.finally(() => picks.delete(ended))
  picks.add(ended)
  return ended
}

export const isPicking = (): boolean => picks.size > 0

/** For the `data` of an action: ends once all that was picked is in its field. */
export async function allPicked(): Promise<void> {
  while (isPicking()) {
    await Promise.allSettled(picks)
    // Whoever has asked for it puts it there right after, or has more to do with it.
    await new Promise(done => setTimeout(done))
  }
}
