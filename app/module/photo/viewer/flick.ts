import { onMounted, reactive } from 'vue'

const MIN_DISTANCE = 150
const MAX_FLICK_TIME = 500
const FADED = 0.1
/** A finger that moves less than this only taps. */
const MIN_MOVE = 6

/**
 * Lets a finger drag a photo up or down while the ground behind it fades. A quick flick closes it, and so does a slow
 * drag once the photo has faded; else it comes back.
 */
export function useFlick(getArea: () => HTMLElement, canFlick: () => boolean, close: () => void) {
  const flick = reactive({ distance: 0, opacity: 1, isHeld: false, isGone: false })
  let start: PointerEvent | undefined

  function release() {
    start = undefined
    Object.assign(flick, { distance: 0, opacity: 1, isHeld: false })
  }

  const press = (event: PointerEvent) => (event.isPrimary && canFlick() ? (start = event) : release())

  function move(event: PointerEvent) {
    if (!start || event.pointerId !== start.pointerId) return
    const distance = event.clientY - start.clientY
    const aside = Math.abs(event.clientX - start.clientX)
    if (!flick.isHeld && Math.max(Math.abs(distance), aside) < MIN_MOVE) return
    if (!flick.isHeld && aside >= Math.abs(distance)) return release()
    const half = innerHeight / 2
    Object.assign(flick, { distance, opacity: (half - Math.abs(distance)) / half + 0.1, isHeld: true })
  }

  function end(event: PointerEvent) {
    const isQuick = !!start && event.timeStamp - start.timeStamp <= MAX_FLICK_TIME
    if (!flick.isHeld || Math.abs(flick.distance) < MIN_DISTANCE || !(isQuick || flick.opacity <= FADED))
      return release()
    flick.isGone = true
    close()
  }

  onMounted(() => {
    const area = getArea()
    const listeners = { pointerdown: press, pointermove: move, pointerup: end, pointercancel: release }
    for (const [name, listener] of Object.entries(listeners)) area.addEventListener(name, listener as EventListener)
  })
  return flick
}
