import { whileScreenOpen } from '@/global/visit/while-open'
import { closeTopOverlay } from '@/global/dialog/show-overlay'
import { cancelTransfers, runningTransfers } from '@/global/file/running-transfers'
import { $menu } from './menu'
import { $history } from './router'

/** What the open screen can do at the phone's back key. */
const screenHandlers = new Set<{ isOn: () => unknown; run: () => void }>()

/** While `isOn` returns true, the phone's back key runs a function on this screen instead of going back. */
export const onBackKey = (isOn: () => unknown, run: () => void): void =>
  whileScreenOpen(() => {
    const handler = { isOn, run }
    screenHandlers.add(handler)
    return () => screenHandlers.delete(handler)
  })

/** Closes what lies on top, or goes back if that's the screen itself. */
function handleBackKey(): void {
  if (runningTransfers.size) return cancelTransfers()
  // For example of a video.
  if (document.fullscreenElement) return void document.exitFullscreen()
  if (closeTopOverlay()) return
  if ($menu.opened) return $menu.close()
  const screenHandler = [...screenHandlers].find(({ isOn }) => isOn())
  if (screenHandler) screenHandler.run()
  else $history.back()
}

/**
 * Handles the phone's back key, which closes the topmost window or goes back, and Escape, which only closes windows.
 * Ionic's own handling would miss windows that are still loading and, on a slow phone, the key itself in the first
 * seconds.
 */
export function listenToBackKey(): void {
  const closeOnEscape = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && closeTopOverlay()) event.stopPropagation()
  }
  document.addEventListener('backbutton', handleBackKey)
  addEventListener('keydown', closeOnEscape, true)
}
