import { onActivated } from 'vue'
import { screenCloses, whileOpen } from './while-open'

/** Gives the focus to an element, or else to the screen's title, unless something on the screen or over it has it. */
function giveFocus(target?: HTMLElement | null, focusVisible = false): void {
  // A menu that closes doesn't count.
  if (document.activeElement?.closest('.screen, [id^=ion-overlay]')) return
  const place = [...document.querySelectorAll('.screen, ion-modal')].at(-1)
  const title = place?.querySelector<HTMLElement>(':is(h1, h2):not(:empty)')
  if (title) title.tabIndex = -1
  const taker = target ?? title
  taker?.focus({ preventScroll: true, focusVisible })
}

const BOXES = 'input, textarea, .rich-box'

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

/** What has lost the focus only because its form is being sent. */
let sent: Element | null = null
addEventListener('focusout', ({ target }) => (sent = (target as Element).closest?.('[inert]') && (target as Element)))
addEventListener('focusin', () => (sent = null))

/**
 * Notes where a keyboard or a screen reader is. The function that it answers leads back there. If what had the focus is
 * gone, such as a button in a bar that has closed, what stands around takes it.
 */
export function noteFocus(): () => void {
  const around: HTMLElement[] = []
  for (let at = sent ?? document.activeElement; at && !at.matches('body, ion-app, .screen'); at = at.parentElement)
    around.push(at as HTMLElement)
  // Whoever has tapped it needs no frame around it, although they have typed something since.
  const focusVisible = !!around[0]?.matches(':focus-visible')
  return () => {
    const place = around.find(({ isConnected }) => isConnected)
    giveFocus(place === around[0] ? place : place?.querySelector<HTMLElement>('a, button'), focusVisible)
  }
}

/** For a screen whose title comes with the site's answer. */
export const beginAtTitle = (): void => giveFocus()

/** A new screen is read out from its title on. When the member comes back to one, the focus is where it was. */
export function keepFocusPlace(): void {
  let goOn = beginAtTitle
  // A text box with the focus would bring up the phone's keyboard.
  const note = () => (goOn = document.activeElement?.matches('.screen :is(a, button)') ? noteFocus() : beginAtTitle)
  whileOpen(() => screenCloses.add(note))
  onActivated(() => goOn())
}
