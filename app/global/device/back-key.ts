import { $menu } from '@/global/service/menu'
import { $history } from '@/global/service/router'

/** What lies over the screen, the topmost last. */
export const getOverlays = () => [
  ...document.querySelectorAll<HTMLIonModalElement>(
    ':is(ion-alert, ion-action-sheet, ion-loading, ion-modal, ion-popover):not(.overlay-hidden)',
  ),
]

/** The phone's back key closes what lies on top, and goes back when nothing does. */
export function startBackKey(): void {
  document.addEventListener('ionBackButton', event => {
    const { register } = (event as CustomEvent<{ register: (priority: number, run: () => void) => void }>).detail
    register(0, press)
  })
}

function press() {
  // The kit closes its newest overlay by itself, but a toast hides the sheet or popup below it from the kit.
  const top = getOverlays().at(-1)
  if (top) return void (top.backdropDismiss && top.dismiss(undefined, 'backdrop'))
  if ($menu.opened) $menu.close()
  else $history.back()
}
