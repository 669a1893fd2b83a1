import { whileOpen } from '@/global/base/while-open'
import { $menu } from '@/global/navigation/menu'
import { $history } from '@/global/navigation/router'

/** What lies over the screen, the topmost last. */
export const getOverlays = () => [
  ...document.querySelectorAll<HTMLIonModalElement>(
    ':is(ion-alert, ion-action-sheet, ion-loading, ion-modal, ion-popover):not(.overlay-hidden)',
  ),
]

function listen(priority: number, isOn: () => unknown, run: () => void) {
  const listener = (event: Event) => {
    if (isOn()) (event as CustomEvent).detail.register(priority, run)
  }
  document.addEventListener('ionBackButton', listener)
  return () => document.removeEventListener('ionBackButton', listener)
}

/** Gives the key to something else for as long as it is on. The kit's overlays take it with a priority of 100. */
export const onBackKey = (priority: number, isOn: () => unknown, run = () => {}): void =>
  whileOpen(() => listen(priority, isOn, run))

/** The phone's back key closes what lies on top, and goes back when nothing does. */
export const startBackKey = (): unknown => listen(0, () => true, press)

function press() {
  // A video fills the screen.
  if (document.fullscreenElement) return void document.exitFullscreen()
  // The kit closes its newest overlay by itself, but a toast hides the sheet or popup below it from the kit.
  const top = getOverlays().at(-1)
  if (top) return void (top.backdropDismiss && top.dismiss(undefined, 'backdrop'))
  if ($menu.opened) $menu.close()
  else $history.back()
}
