import { shallowReactive } from 'vue'

const picks = shallowReactive(new Set<Promise<unknown>>())

/**
 * To be called when the member has picked something that takes a moment to arrive in its field, such as a large photo.
 */
export function addPick(pick: Promise<unknown>): void {
  picks.add(pick)
  void pick.finally(() => picks.delete(pick))
}

export const isPicking = (): boolean => picks.size > 0

/** For the `data` of an action: ends once all of them are there. */
export async function allPicked(): Promise<void> {
  while (isPicking()) await Promise.allSettled(picks)
}
