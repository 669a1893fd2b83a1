import { onBeforeUnmount, onMounted } from 'vue'
import { useKept } from '@/global/navigation/kept'

/** What hasn't come by then has no place to go back to. */
const LONGEST = 10_000

const touches = ['pointerdown', 'wheel', 'keydown']

/**
 * A scrolling area stands where it stood when one comes back to its screen. Rows and pictures that come late are waited
 * for, unless a finger is faster.
 */
export function keepScrollPlace(name: string, find: () => Promise<HTMLElement> | HTMLElement | undefined): void {
  const kept = useKept()
  if (!kept) return
  let area: HTMLElement | undefined
  let place = 0
  let end = 0

  const stop = () => {
    place = 0
    for (const touch of touches) removeEventListener(touch, stop, true)
  }
  const goOn = () => {
    if (!place) return
    area!.scrollTop = place
    if (area!.scrollTop > place - 1 || Date.now() > end) stop()
    else requestAnimationFrame(goOn)
  }

  onMounted(async () => {
    place = kept.get(name) ?? 0
    area = await find()
    if (!area || !place) return
    end = Date.now() + LONGEST
    for (const touch of touches) addEventListener(touch, stop, true)
    goOn()
  })
  onBeforeUnmount(() => {
    kept.set(name, place || area?.scrollTop)
    stop()
  })
}

/** For a screen that knows by itself where it begins, as a conversation does at its end. */
export const forgetScrollPlace = (): void => void useKept()?.delete('page')
