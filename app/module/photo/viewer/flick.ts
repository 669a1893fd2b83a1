import { onMounted, reactive } from 'vue'

const MIN_DISTANCE = 150
const MAX_FLICK_TIME = 500
const FADED = 0.1
/** A finger that moves less than this only taps. */
const MIN_MOVE = 6

/**
 * Closes the photo viewer when its photo is dragged up or down. The background fades meanwhile. A quick flick closes the
 * viewer, a slow drag only once the background has faded. Otherwise the photo moves back to its place.
 */
export function useFlickToClose(getArea: () => HTMLElement, canFlick: () => boolean, close: () => void) {
  const flick = reactive({ distance: 0, opacity: 1, isHeld: false, isGone: false })
  let start: PointerEvent | undefined

  function resetDrag() {
    start = undefined
    Object.assign(flick, { distance: 0, opacity: 1, isHeld: false })
  }

  const startDrag = (event: PointerEvent) => (event.isPrimary && canFlick() ? (start = event) : resetDrag())

  function continueDrag(event: PointerEvent) {
    if (!start || event.pointerId !== start.pointerId) return
    const distance = event.clientY - start.clientY
    const aside = Math.abs(event.clientX - start.clientX)
    if (!flick.isHeld && Math.max(Math.abs(distance), aside) < MIN_MOVE) return
    if (!flick.isHeld && aside >= Math.abs(distance)) return resetDrag()
    const half = innerHeight / 2
    Object.assign(flick, { distance, opacity: (half - Math.abs(distance)) / half + 0.1, isHeld: true })
  }

  function endDrag(event: PointerEvent) {
    const isQuick = !!start && event.timeStamp - start.timeStamp <= MAX_FLICK_TIME
    if (!flick.isHeld || Math.abs(flick.distance) < MIN_DISTANCE || !(isQuick || flick.opacity <= FADED))
      return resetDrag()
    flick.isGone = true
    close()
  }

  onMounted(() => {
    const area = getArea()
    const listeners = {
      pointerdown: startDrag,
      pointermove: continueDrag,
      pointerup: endDrag,
      pointercancel: resetDrag,
    }
    for (const [name, listener] of Object.entries(listeners)) area.addEventListener(name, listener as EventListener)
  })
  return flick
}
