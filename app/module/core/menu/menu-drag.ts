import { onScopeDispose, ref } from 'vue'
import { hasOverlay } from '@/global/dialog/show-overlay'
import { $menu, EDGE, type Side } from '@/global/navigation/menu'
import { Drag, LARGE_PHONE, completesSwipe, preventSidewaysFling } from '@/global/ui/list/swipe'

/**
 * Lets the member open a menu by dragging it from the edge of the screen, and close it by dragging it back. Returns how
 * much of the menu is in sight, from 0 to 1, or undefined while nobody drags it.
 */
export function useMenuDrag(side: Side, getWidth: () => number) {
  const share = ref<number>()
  let drag: Drag | undefined
  /** Its `abort` ends the listening to the finger. */
  let listening: AbortController | undefined
  /** The menu is being dragged to the right: that opens the left one, and closes the right one. */
  let goesToTheRight = true

  /** `Drag` only measures moves to the right. For a drag to the left, positions are mirrored. */
  const toDragPoint = ({ touches: [touch], timeStamp: time }: TouchEvent) => ({
    x: goesToTheRight ? touch!.clientX : -touch!.clientX,
    y: touch!.clientY,
    time,
  })

  function resetDrag() {
    listening?.abort()
    drag = undefined
    share.value = undefined
  }

  /** Ignores touches that can't open or close this menu, for example because a dialog is open. */
  function startDrag(event: TouchEvent) {
    resetDrag()
    if (event.touches.length > 1 || hasOverlay() || document.fullscreenElement) return
    const isOpen = $menu.opened === side
    const { clientX } = event.touches[0]!
    const distanceToEdge = side === 'left' ? clientX : innerWidth - clientX
    const canOpen = !$menu.opened && !$menu.isLocked && distanceToEdge <= EDGE
    if (!isOpen && !canOpen) return
    const opensToTheRight = side === 'left'
    goesToTheRight = isOpen ? !opensToTheRight : opensToTheRight
    drag = new Drag(toDragPoint(event))
    listenToFinger(event.target!)
    preventSidewaysFling(event)
  }

  /**
   * Listens on the touched element, because the document gets no more events once that is removed. A placeholder, for example,
   * is removed when the rows have loaded.
   */
  function listenToFinger(touched: EventTarget) {
    listening = new AbortController()
    const options = { signal: listening.signal, passive: true }
    touched.addEventListener('touchmove', continueDrag as EventListener, options)
    touched.addEventListener('touchend', endDrag as EventListener, options)
    // Android cancels a touch that it takes for its own gesture for going back. Then the menu stays as it was.
    touched.addEventListener('touchcancel', resetDrag, options)
  }

  function continueDrag(event: TouchEvent) {
    if (!drag) return
    const mayBecomeDrag = drag.moveTo(toDragPoint(event))
    if (!drag.isHeld) {
      // The finger scrolls the screen, or moves the other way.
      if (!mayBecomeDrag) drag = undefined
      return
    }
    const moved = Math.min(drag.offset / getWidth(), 1)
    share.value = $menu.opened === side ? 1 - moved : moved
  }

  function endDrag(event: TouchEvent) {
    // On a tablet, the right menu is much wider, but a swipe of the same length opens it.
    const width = Math.min(getWidth(), LARGE_PHONE)
    if (drag?.isHeld && completesSwipe(drag.offset, drag.getSpeed(event.timeStamp), width)) $menu.toggle(side)
    resetDrag()
  }

  document.addEventListener('touchstart', startDrag, { passive: true })
  onScopeDispose(() => {
    document.removeEventListener('touchstart', startDrag)
    resetDrag()
  })
  return share
}
