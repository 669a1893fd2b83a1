import { whileScreenOpen } from '@/global/visit/while-open'
import { closeTopOverlay } from '@/global/dialog/show-overlay'
import { cancelTransfers, runningTransfers } from '@/global/file/running-transfers'
import { $menu } from './menu'

/** What the open screen can do at the phone's back key. */
const screenHandlers = new Set<{ isOn: () => unknown; run: () => void; onEscape: boolean }>()

/**
 * While `isOn` returns true, the phone's back key and the browser's back button run a function on this screen instead, such
 * as one that closes a panel. So does Escape, unless `onEscape` is false.
 */
export const onBackKey = (isOn: () => unknown, run: () => void, { onEscape = true } = {}): void =>
  whileScreenOpen(() => {
    const handler = { isOn, run, onEscape }
    screenHandlers.add(handler)
    return () => screenHandlers.delete(handler)
  })

/**
 * Closes what lies on top, or lets the open screen handle the way back. Returns false if there is nothing to do but to leave
 * the screen.
 */
export function goBackOnScreen(key: 'back' | 'Escape' = 'back'): boolean {
  const screenHandler = [...screenHandlers].find(({ isOn, onEscape }) => isOn() && (onEscape || key === 'back'))
  if (runningTransfers.size) cancelTransfers()
  // For example of a video.
  else if (document.fullscreenElement) void document.exitFullscreen()
  else if (closeTopOverlay()) return true
  else if ($menu.opened) $menu.close()
  else if (screenHandler) screenHandler.run()
  else return false
  return true
}

/**
 * Handles the phone's back key, which closes the topmost window or goes back, and Escape, which only closes windows, menus
 * and panels. Ionic's own handling would miss windows that are still loading and, on a slow phone, the key itself in the
 * first seconds.
 */
export function listenToBackKey(leaveScreen: () => void): void {
  const closeOnEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return
    // The key only ends a word that a Japanese keyboard composes, for example. Safari has ended the word before it sends
    // this event, which then has the key code 229.
    const endsWord = event.isComposing || event.keyCode === 229
    // Menus and Ionic's windows listen to this key, too.
    if (endsWord || goBackOnScreen('Escape')) event.stopPropagation()
  }
  document.addEventListener('backbutton', () => goBackOnScreen() || leaveScreen())
  addEventListener('keydown', closeOnEscape, true)
}
