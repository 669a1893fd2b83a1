import { whileScreenOpen } from '@/global/visit/while-open'
import { closeTopOverlay, hasOverlay } from '@/global/dialog/show-overlay'
import { $menu } from './menu'
import { $history } from './router'

interface Handler {
  priority: number
  isOn: () => unknown
  run: () => void
}

/**
 * The handlers of the phone's back key. The key runs the one with the highest priority among those whose `isOn` returns
 * true.
 */
const handlers = new Set<Handler>([
  // Leaves the fullscreen mode, for example of a video.
  { priority: 101, isOn: () => document.fullscreenElement, run: () => void document.exitFullscreen() },
  { priority: 100, isOn: hasOverlay, run: closeTopOverlay },
  { priority: 99, isOn: () => $menu.opened, run: () => $menu.close() },
  { priority: 0, isOn: () => true, run: () => $history.back() },
])

/**
 * Runs a function at the back key while `isOn` returns true. Windows and menus over the screen close first, unless the
 * priority is higher than 100.
 */
export const onBackKey = (priority: number, isOn: () => unknown, run: () => void): void =>
  whileScreenOpen(() => {
    const handler = { priority, isOn, run }
    handlers.add(handler)
    return () => handlers.delete(handler)
  })

/**
 * Handles the phone's back key, which closes the topmost window or goes back, and Escape, which only closes windows.
 * Ionic's own handling would miss windows that are still loading and, on a slow phone, the key itself in the first
 * seconds.
 */
export function listenToBackKey(): void {
  const runTopHandler = () => {
    const [handler] = [...handlers].filter(({ isOn }) => isOn()).sort((a, b) => b.priority - a.priority)
    handler!.run()
  }
  const closeOnEscape = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && closeTopOverlay()) event.stopPropagation()
  }
  document.addEventListener('backbutton', runTopHandler)
  addEventListener('keydown', closeOnEscape, true)
}
