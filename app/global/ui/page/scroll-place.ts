import { onActivated, onMounted } from 'vue'
import { screenCloses, whileScreenOpen } from '@/global/visit/while-open'

/**
 * Scrolls a screen or a tab to where the member left it when they come back. Browsers forget that, because the screen is
 * taken out of the document meanwhile.
 */
export function keepScroll(findArea: () => Promise<HTMLElement | undefined> | HTMLElement | undefined): void {
  let area: HTMLElement | undefined
  let place = 0
  onMounted(async () => {
    area = await findArea()
  })
  const storePlace = () => {
    place = area?.scrollTop ?? 0
  }
  // Read when the screen closes, and not while scrolling, because the other tabs of a page scroll the same area.
  whileScreenOpen(() => screenCloses.add(storePlace))
  const restorePlace = () => {
    if (area) area.scrollTop = place
  }
  onActivated(() => {
    restorePlace()
    // The windows over a screen open again a moment after the screen, and can't scroll until then.
    if (!area || area.isConnected) return
    const observer = new ResizeObserver(() => {
      if (!area!.clientHeight) return
      observer.disconnect()
      restorePlace()
    })
    observer.observe(area)
  })
}

/** When the member comes back to a screen, restores the position of everything that scrolls sideways, such as tabs. */
export function keepSidewaysScroll(): void {
  const positions = new Map<Element, number>()
  // Stored while scrolling. Reading it from all elements when the screen closes would take long on a long screen.
  const storeScrollLeft = ({ target }: Event) => {
    if (target instanceof Element) positions.set(target, target.scrollLeft)
  }
  whileScreenOpen(() => {
    document.addEventListener('scroll', storeScrollLeft, true)
    return () => document.removeEventListener('scroll', storeScrollLeft, true)
  })
  onActivated(() => positions.forEach((scrollLeft, element) => (element.scrollLeft = scrollLeft)))
}
