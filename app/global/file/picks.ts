import { shallowReactive } from 'vue'

const picks = shallowReactive(new Set<Promise<unknown>>())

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
