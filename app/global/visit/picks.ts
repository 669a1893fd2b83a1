import { shallowReactive } from 'vue'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { Cancelled } from '@/global/request/reply'

interface Pick {
  /** The address of the form. Other forms neither wait for the photo nor replace it. */
  address: string
  fieldName: string
  /** Ends the pick as if the member had cancelled it. */
  cancel: () => void
  /** Texts in other forms have waited for it for a minute, and no longer do. */
  isLate?: true
}

/** The photos and videos that are being picked or read. */
const picks = shallowReactive(new Map<Promise<unknown>, Pick>())

/**
 * Registers a photo or video that is being picked or still loading, so that `waitForPickedPhotos` waits for it. `fieldName`
 * tells the fields of one screen apart. Resolves to undefined if the member no longer waits for the photo.
 */
export function trackPickedPhoto<T>(picking: Promise<T>, fieldName = ''): Promise<T | undefined> {
  let cancel = () => {}
  const cancelled = new Promise<undefined>(done => (cancel = () => done(undefined)))
  const pick = Promise.race([picking, cancelled])
  picks.set(pick, { address: location.hash, fieldName, cancel })
  // The code that has asked for the photo needs a moment to put it into its field, or to begin converting it.
  const unregisterSoon = () => setTimeout(() => picks.delete(pick))
  pick.then(unregisterSoon, unregisterSoon)
  return pick
}

type PendingPick = [promise: Promise<unknown>, pick: Pick]
const getPicks = (fieldName?: string, address = location.hash): PendingPick[] =>
  [...picks].filter(([, pick]) => pick.address === address && (fieldName === undefined || pick.fieldName === fieldName))

/** Whether a photo or video for this field of the open screen, or for any, is being picked or read. */
export const isPhotoPending = (fieldName?: string): boolean => getPicks(fieldName).length > 0

function cancelPicks(pending: PendingPick[]): void {
  for (const [promise, pick] of pending) {
    picks.delete(promise)
    pick.cancel()
  }
}

/**
 * To be called before the member picks something for a field. If the last pick for it hasn't ended yet, asks whether to
 * replace that one: they may have overlooked it, or the phone's gallery has closed without telling the app. Then waits
 * until `blockingPick` has ended, too, if there is one.
 */
export async function confirmNewPick(fieldName = '', blockingPick?: Promise<unknown>): Promise<boolean> {
  if (isPhotoPending(fieldName)) {
    const isAgreed = await $modal.ask('What you have picked is still being read. Pick something else?')
    if (!isAgreed) return false
    cancelPicks(getPicks(fieldName))
  }
  if (!blockingPick) return true
  const address = location.hash
  // This makes the field show its spinner. The result is undefined if the member no longer waits.
  const hasEnded = await trackPickedPhoto(endWithinMinute([blockingPick]), fieldName)
  return hasEnded !== undefined && location.hash === address
}

/** The phone's gallery may close without telling the app, so nothing waits for a photo longer than this. */
const LONGEST_PICK = 60_000

async function endWithinMinute(pending: Promise<unknown>[]): Promise<boolean> {
  const timeout = new Promise<false>(done => setTimeout(done, LONGEST_PICK, false))
  const areInFields = async () => {
    await Promise.allSettled(pending)
    // `trackPickedPhoto` removes a pick a moment after it has ended.
    await new Promise(done => setTimeout(done))
    return true
  }
  return Promise.race([areInFields(), timeout])
}

/**
 * Waits until all photos and videos that the member has picked on the open screen are in their fields. Call it in the `data`
 * of an action, before the form's values are read. If a photo takes longer than a minute, the member decides: either nothing
 * is sent, and this throws, or the rest is sent without the photo, and this returns false.
 */
export async function waitForPickedPhotos(): Promise<boolean> {
  // The member may leave the screen meanwhile.
  const address = location.hash
  for (;;) {
    const pending = getPicks(undefined, address)
    if (!pending.length) return true
    if (await endWithinMinute(pending.map(([promise]) => promise))) continue
    const question = t(
      'Your photo or video is still being read, so nothing has been sent yet. You can try again later.',
    )
    const button = await $modal.confirm(question, 'Confirm', ['Send without it', 'OK'])
    if (button !== 1) throw new Cancelled()
    cancelPicks(pending)
    // The code that has asked for the photo needs a moment to notice that there is none.
    await new Promise(done => setTimeout(done))
    return false
  }
}

/** Whether texts in other forms have to wait for a photo that is being picked or read. They do so for a minute at most. */
export const isPhotoExpected = (): boolean => [...picks.values()].some(({ isLate }) => !isLate)

/** Waits until no photo `isPhotoExpected` any more. */
export async function waitForExpectedPhotos(): Promise<void> {
  while (isPhotoExpected()) {
    const pending = [...picks.keys()]
    if (await endWithinMinute(pending)) continue
    for (const [promise, pick] of picks) if (pending.includes(promise)) picks.set(promise, { ...pick, isLate: true })
  }
}
