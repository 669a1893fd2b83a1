import { whileOpen } from '@/global/visit/while-open'
import { closeTop, isCovered } from '@/global/dialog/present'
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

/** The phone's back key closes what lies on top, and goes back when nothing does. So does Escape, but it never goes back. */
export function startBackKey(): void {
  listen(0, () => true, press)
  // Before the kit, which knows only what it has drawn: it would close what lies behind a window that is still loading.
  listen(101, isCovered, press)
  const escape = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && closeTop()) event.stopPropagation()
  }
  addEventListener('keydown', escape, true)
}

function press() {
  // Such as a video.
  if (document.fullscreenElement) return void document.exitFullscreen()
  if (closeTop()) return
  if ($menu.opened) $menu.close()
  else $history.back()
}
