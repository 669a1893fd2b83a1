import { onBeforeUnmount, onMounted } from 'vue'
import { useKept } from '@/global/navigation/kept'

/** What hasn't come by then has no place to go back to. */
const LONGEST = 10_000

/**
 * A scrolling area stands where it stood when one comes back to its screen. Rows and pictures that come late are waited
 * for, unless a finger was faster.
 */
export function keepScrollPlace(name: string, find: () => Promise<HTMLElement> | HTMLElement | undefined): void {
  const kept = useKept()
  if (!kept) return
  const place: number = kept.get(name) ?? 0
  let area: HTMLElement | undefined
  let isReturning = place > 0
  let end = 0

  const stop = () => void (isReturning = false)
  const goOn = () => {
    if (!isReturning) return
    area!.scrollTop = place
    if (area!.scrollTop > place - 1 || Date.now() > end) stop()
    else requestAnimationFrame(goOn)
  }

  onMounted(async () => {
    area = await find()
    if (!area || !isReturning) return
    for (const touch of ['pointerdown', 'wheel', 'keydown']) area.addEventListener(touch, stop, { passive: true })
    end = Date.now() + LONGEST
    goOn()
  })
  onBeforeUnmount(() => {
    kept.set(name, isReturning ? place : area?.scrollTop)
    stop()
  })
}
