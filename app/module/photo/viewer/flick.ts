import { onMounted, reactive } from 'vue'
import { whileScreenOpen } from '@/global/visit/while-open'

const MIN_DISTANCE = 150
const MAX_FLICK_TIME = 500
/** The opacity of the background once the photo was dragged by half the height of the screen. Counts as faded. */
const FADED = 0.1
/** A finger that moves less than this only taps. */
const MIN_MOVE = 6

/**
 * Closes the photo viewer when its photo is dragged up or down. The background fades meanwhile. A quick flick closes
 * the viewer, a slow drag only once the background has faded. Otherwise the photo moves back to its place.
 */
export function useFlickToClose(getArea: () => HTMLElement, canFlick: () => boolean, close: () => void) {
  const flick = reactive({ distance: 0, opacity: 1, isHeld: false, isGone: false })
  let start: PointerEvent | undefined

  function resetDrag() {
    start = undefined
    Object.assign(flick, { distance: 0, opacity: 1, isHeld: false })
  }

  function startDrag(event: PointerEvent) {
    if (event.isPrimary && canFlick()) start = event
    else resetDrag()
  }

  function continueDrag(event: PointerEvent) {
    if (!start || event.pointerId !== start.pointerId) return
    const distance = event.clientY - start.clientY
    if (!flick.isHeld) {
      const upOrDown = Math.abs(distance)
      const sideways = Math.abs(event.clientX - start.clientX)
      if (Math.max(upOrDown, sideways) < MIN_MOVE) return
      // This finger is swiping to the next photo.
      if (sideways >= upOrDown) return resetDrag()
    }
    const dragged = Math.abs(distance) / (innerHeight / 2)
    Object.assign(flick, { distance, opacity: 1 - dragged + FADED, isHeld: true })
  }

  function endDrag(event: PointerEvent) {
    const isFarEnough = flick.isHeld && Math.abs(flick.distance) >= MIN_DISTANCE
    const isQuick = !!start && event.timeStamp - start.timeStamp <= MAX_FLICK_TIME
    const hasFaded = flick.opacity <= FADED
    if (!isFarEnough || !(isQuick || hasFaded)) return resetDrag()
    flick.isGone = true
    close()
  }

  // The finger may then be lifted on another screen.
  whileScreenOpen(() => resetDrag)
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
