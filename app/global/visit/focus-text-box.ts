import { BOXES } from './keep-focus'

/**
 * Puts the cursor at the end of a text box, or of the first one inside the given element. Waits until the page has been
 * drawn, or until the window around it has opened: before that, no text box can get the focus.
 */
export async function focusTextBox(place?: HTMLElement | null): Promise<void> {
  const openingWindow = place?.closest('ion-modal.overlay-hidden')
  if (openingWindow) await new Promise(done => openingWindow.addEventListener('didPresent', done, { once: true }))
  // Ionic returns this element only once the page has been drawn.
  else await place?.closest('ion-content')?.getScrollElement()
  const box = place?.matches(BOXES) ? place : place?.querySelector<HTMLElement>(BOXES)
  box?.focus()
}
