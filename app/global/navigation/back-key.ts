import { whileOpen } from '@/global/visit/while-open'
import { closeTop } from '@/global/dialog/present'
import { $menu } from './menu'
import { $history } from './router'

function listen(priority: number, isOn: () => unknown, run: () => void) {
  const listener = (event: Event) => {
    if (isOn()) (event as CustomEvent).detail.register(priority, run)
  }
  document.addEventListener('ionBackButton', listener)
  return () => document.removeEventListener('ionBackButton', listener)
}

/** Runs this at the back key as long as `isOn` is true. The kit's own overlays have a priority of 100. */
export const onBackKey = (priority: number, isOn: () => unknown, run: () => void): void =>
  whileOpen(() => listen(priority, isOn, run))

/** The phone's back key closes what lies on top, and goes back when nothing does. */
export const startBackKey = (): unknown => listen(0, () => true, press)

function press() {
  // Such as a video.
  if (document.fullscreenElement) return void document.exitFullscreen()
  // The kit closes the topmost overlay by itself. If that is a toast, the sheet or popup below it is left to us.
  if (closeTop()) return
  if ($menu.opened) $menu.close()
  else $history.back()
}
