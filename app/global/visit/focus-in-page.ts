import { BOXES } from './keep-focus'

/**
 * Sets the cursor into a text box, or into the first one of what is given. None can take it before the kit has drawn what
 * scrolls, or before the window that it's in is open.
 */
export async function focusInPage(place?: HTMLElement | null): Promise<void> {
  const opening = place?.closest('ion-modal.overlay-hidden')
  if (opening) await new Promise(done => opening.addEventListener('didPresent', done, { once: true }))
  else await place?.closest('ion-content')?.getScrollElement()
  const box = place?.matches(BOXES) ? place : place?.querySelector<HTMLElement>(BOXES)
  box?.focus()
}
