import { whileOpen } from '@/global/visit/while-open'
import { closeTopOverlay, hasOpenOverlay } from '@/global/dialog/present'
import { $menu } from './menu'
import { $history } from './router'

interface Use {
  priority: number
  isOn: () => unknown
  run: () => void
}

const COVER = 100

/** What the phone's back key may do. Of those that are on, it does the one with the highest priority. */
const uses = new Set<Use>([
  // Such as a video.
  { priority: COVER + 1, isOn: () => document.fullscreenElement, run: () => void document.exitFullscreen() },
  { priority: COVER, isOn: hasOpenOverlay, run: closeTopOverlay },
  { priority: COVER - 1, isOn: () => $menu.opened, run: () => $menu.close() },
  { priority: 0, isOn: () => true, run: () => $history.back() },
])

/** Runs this at the back key as long as `isOn` is true. What lies over the screen goes first, up to a priority of 100. */
export const onBackKey = (priority: number, isOn: () => unknown, run: () => void): void =>
  whileOpen(() => {
    const use = { priority, isOn, run }
    uses.add(use)
    return () => uses.delete(use)
  })

/**
 * Closes what lies on top, and goes back when nothing does. Escape only closes. The kit would know neither what is still
 * loading nor, on a slow phone, the key itself in the first seconds.
 */
export function startBackKey(): void {
  const press = () => {
    const [use] = [...uses].filter(({ isOn }) => isOn()).sort((a, b) => b.priority - a.priority)
    use!.run()
  }
  const escape = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && closeTopOverlay()) event.stopPropagation()
  }
  document.addEventListener('backbutton', press)
  addEventListener('keydown', escape, true)
}
