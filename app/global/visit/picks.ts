import { shallowReactive } from 'vue'
import { NotSent } from '@/global/request/reply'

const picks = shallowReactive(new Set<Promise<unknown>>())

/** Registers a photo or video that is being picked or still loading, so that `waitForPickedPhotos` waits for it. */
export function trackPickedPhoto<T>(pick: Promise<T>): Promise<T> {
  picks.add(pick)
  // The code that has asked for the photo needs a moment to put it into its field, or to begin converting it.
  const unregisterSoon = () => setTimeout(() => picks.delete(pick))
  pick.then(unregisterSoon, unregisterSoon)
  return pick
}

export const isPhotoPending = (): boolean => picks.size > 0

/** The phone's gallery may close without telling the app, so nothing waits for a photo longer than this. */
const LONGEST_PICK = 60_000

/**
 * Waits until all photos and videos that the member has picked are in their fields. Call it in the `data` of an action,
 * before the form's values are read. If a photo takes longer than a minute, this throws, so the action isn't sent. The
 * next try no longer waits for that photo.
 */
export async function waitForPickedPhotos(): Promise<void> {
  while (isPhotoPending()) {
    const waited = [...picks]
    const timeout = new Promise<'timeout'>(done => setTimeout(done, LONGEST_PICK, 'timeout'))
    const outcome = await Promise.race([Promise.allSettled(waited), timeout])
    if (outcome === 'timeout') {
      for (const pick of waited) picks.delete(pick)
      throw new NotSent()
    }
    // `trackPickedPhoto` removes a pick a moment after it has ended.
    await new Promise(done => setTimeout(done))
  }
}
