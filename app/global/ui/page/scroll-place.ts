import { onActivated, onMounted } from 'vue'
import { screenCloses, whileOpen } from '@/global/visit/while-open'

/** When the member comes back to a screen or a tab, it's scrolled to where they left it. Browsers forget that. */
export function keepScrollPlace(find: () => Promise<HTMLElement | undefined> | HTMLElement | undefined): void {
  let area: HTMLElement | undefined
  let place = 0
  const restore = () => void (area && (area.scrollTop = place))
  onMounted(async () => void (area = await find()))
  // Noted when the screen closes, and not while scrolling: the other tabs of a page scroll the same area.
  whileOpen(() => screenCloses.add(() => void (place = area?.scrollTop ?? 0)))
  onActivated(restore)
}

/** The same for everything on a screen that scrolls sideways, such as tabs and pictures. */
export function keepSidewaysScroll(): void {
  const strips = new Map<Element, number>()
  // Noted while scrolling. To ask all elements when the screen closes would take long on a long screen.
  const note = ({ target }: Event) => target instanceof Element && strips.set(target, target.scrollLeft)
  whileOpen(() => {
    document.addEventListener('scroll', note, true)
    return () => document.removeEventListener('scroll', note, true)
  })
  onActivated(() => strips.forEach((left, strip) => (strip.scrollLeft = left)))
}
