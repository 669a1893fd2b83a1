import { onMounted, reactive } from 'vue'

/** A shorter way never closes anything. */
const FAR = 150
/** Nor does a longer touch, unless the photo has faded by then. */
const QUICK = 500
const FADED = 0.1
const TREMBLE = 6

/**
 * A finger takes what it touches up or down, and the ground behind it fades. Thrown or taken far enough, it's let go for
 * good; else it comes back.
 */
export function useFlick(getArea: () => HTMLElement, isFree: () => boolean, close: () => void) {
  const flick = reactive({ way: 0, opacity: 1, isHeld: false, isGone: false })
  let start: PointerEvent | undefined

  function release() {
    start = undefined
    Object.assign(flick, { way: 0, opacity: 1, isHeld: false })
  }

  const press = (event: PointerEvent) => (event.isPrimary && isFree() ? (start = event) : release())

  function move(event: PointerEvent) {
    if (!start || event.pointerId !== start.pointerId) return
    const way = event.clientY - start.clientY
    const aside = Math.abs(event.clientX - start.clientX)
    if (!flick.isHeld && Math.max(Math.abs(way), aside) < TREMBLE) return
    if (!flick.isHeld && aside >= Math.abs(way)) return release()
    const half = innerHeight / 2
    Object.assign(flick, { way, opacity: (half - Math.abs(way)) / half + 0.1, isHeld: true })
  }

  function end(event: PointerEvent) {
    const isQuick = !!start && event.timeStamp - start.timeStamp <= QUICK
    if (!flick.isHeld || Math.abs(flick.way) < FAR || !(isQuick || flick.opacity <= FADED)) return release()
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
