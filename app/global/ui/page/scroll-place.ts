import { onActivated, onMounted } from 'vue'
import { screenCloses, whileOpen } from '@/global/base/while-open'

/** A scrolling area stands where it stood when one comes back to its screen, or tab: the browser forgets that. */
export function keepScrollPlace(find: () => Promise<HTMLElement> | HTMLElement | undefined): void {
  let area: HTMLElement | undefined
  let place = 0
  const restore = () => void (area && (area.scrollTop = place))
  onMounted(async () => {
    area = await find()
    restore()
  })
  // Other tabs scroll the same area.
  whileOpen(() => screenCloses.add(() => void (place = area?.scrollTop ?? 0)))
  onActivated(restore)
}

/** What scrolls sideways on a screen, such as tabs and pictures, does so as well. */
export function keepStrips(): void {
  const strips = new Map<Element, number>()
  // Asking all that is on a long screen would have all of it laid out.
  const note = ({ target }: Event) => target instanceof Element && strips.set(target, target.scrollLeft)
  whileOpen(() => {
    document.addEventListener('scroll', note, true)
    return () => document.removeEventListener('scroll', note, true)
  })
  onActivated(() => strips.forEach((left, strip) => (strip.scrollLeft = left)))
}
