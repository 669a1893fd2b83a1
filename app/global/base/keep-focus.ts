import { onActivated } from 'vue'
import { screenCloses, whileOpen } from './while-open'

/** Nothing on the screen or in a window over it has the focus: a menu that closes doesn't count. */
const isFree = () => !document.activeElement?.closest('.screen, [id^=ion-overlay]')

/**
 * Notes where a keyboard or a screen reader is. The function that it answers leads back there, unless something else
 * has the focus by then. If what had it is gone, such as a button in a bar that has closed, what stands around takes it.
 */
export function noteFocus(): () => void {
  const around: Element[] = []
  for (let at = document.activeElement; at && at !== document.body; at = at.parentElement) around.push(at)
  // Whoever has tapped it needs no frame around it, although they have typed something since.
  const focusVisible = !!around[0]?.matches(':focus-visible')
  return () => {
    const place = around.find(({ isConnected }) => isConnected)
    const next = place === around[0] ? place : place?.querySelector('a, button')
    if (isFree()) (next as HTMLElement | undefined)?.focus({ preventScroll: true, focusVisible })
  }
}

/** A new screen is read out from its title on. When the member comes back to one, the focus is where it was. */
export function keepFocusPlace(): void {
  const begin = () => {
    const title = document.querySelector<HTMLElement>('.screen h1:not(:empty)')
    if (!title || !isFree()) return
    title.tabIndex = -1
    title.focus({ preventScroll: true })
  }
  let goOn = begin
  // A text box with the focus would bring up the phone's keyboard.
  const note = () => (goOn = document.activeElement?.matches('.screen :is(a, button)') ? noteFocus() : begin)
  whileOpen(() => screenCloses.add(note))
  onActivated(() => goOn())
}
