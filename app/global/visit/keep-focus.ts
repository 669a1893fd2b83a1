import { onActivated } from 'vue'
import '@/global/device/follow-press'
import { screenCloses, whileOpen } from './while-open'

/*
 * A keyboard or a screen reader is where the focus is, and goes on from there, whatever the app does meanwhile:
 * - What has opened a window, a sheet or a menu has the focus again afterwards: `saveFocus`.
 * - If what has it goes, such as a row that is deleted, what stands around takes it.
 * - A new screen begins at its title, and one that the member comes back to where they left it: `keepFocusPlace`.
 */

export const BOXES = 'input, textarea, .rich-box'
const OVERLAYS = ':is(ion-modal, ion-alert, ion-action-sheet)'
const PLACES = `.screen, ion-app > .menu.shown, ${OVERLAYS}:not([aria-hidden])`
/** What has been answered is only fading away. */
const isThere = (element: Element) => element.isConnected && !element.closest(`${OVERLAYS}[aria-hidden]`)

/** What counts as having the focus, too: a field whose form is being sent. */
let holder: Element | null = null
const findHolder = () => holder ?? document.activeElement
/** Whoever has tapped it needs no frame around it, although they have typed something since. */
let hasFrame = false

/** What stands around that which has opened a sheet: a question that one of its rows asks leads back there, too. */
const openers = new WeakMap<Element, HTMLElement[]>()
export const saveOpener = (overlay: Element) => void openers.set(overlay, findAround(findHolder()))

/** From the inside to the outside, and after a row the next one. */
function findAround(element: Element | null): HTMLElement[] {
  if (!element || element.matches('body, ion-app, .screen')) return []
  const neighbour = element.matches('li') && (element.nextElementSibling ?? element.previousElementSibling)
  const outside = openers.get(element) ?? findAround(element.parentElement)
  return [element, ...(neighbour ? [neighbour] : []), ...outside] as HTMLElement[]
}

/**
 * Notes where a keyboard or a screen reader is. The function that it answers leads back there. If what had the focus is
 * gone, such as a button in a bar that has closed, what stands around takes it.
 */
export function saveFocus(from = findHolder()): () => void {
  const around = findAround(from)
  const hadFrame = hasFrame
  const selection = getSelection()!
  // An iPhone forgets where it was in a formatted text.
  const cursor = from?.matches('.rich-box') && selection.rangeCount ? selection.getRangeAt(0) : undefined
  return () => {
    const takers = around.filter(isThere).map(place => {
      if (place === from || place.matches('a, button')) return place
      // A whole screen begins at its title.
      if (place.matches(':has(ion-content)')) return null
      return place.querySelector<HTMLElement>(':is(a, button):not([tabindex])')
    })
    const taker = takers.find(taker => !!taker)
    // A text box always has one.
    giveFocus(taker, hadFrame && (taker === from || !from?.matches(BOXES)), cursor)
  }
}

/** Gives the focus to an element, or else to the title of what lies on top, unless something there has it. */
function giveFocus(target?: HTMLElement | null, focusVisible = false, cursor?: Range): void {
  const { activeElement } = document
  // A menu that closes doesn't count.
  if (activeElement?.closest('.screen, [id^=ion-overlay]') && isThere(activeElement)) return
  const place = [...document.querySelectorAll(PLACES)].at(-1)
  const title = place?.querySelector<HTMLElement>(':is(h1, h2):not(:empty)')
  if (title) title.tabIndex = -1
  const taker = target && place?.contains(target) ? target : title
  taker?.focus({ preventScroll: true, focusVisible })
  if (!cursor || taker !== target) return
  const selection = getSelection()!
  selection.removeAllRanges()
  selection.addRange(cursor)
}

/** Sees that what had the focus is gone: an iPhone sends no `focusout` then. */
let watcher: MutationObserver | undefined

addEventListener('focusin', ({ target }) => {
  const element = target as Element
  holder = null
  hasFrame = element.matches(':focus-visible')
  const goOn = saveFocus(element)
  watcher?.disconnect()
  watcher = new MutationObserver((_, watcher) => {
    if (element.isConnected) return
    watcher.disconnect()
    goOn()
  })
  watcher.observe(document, { childList: true, subtree: true })
})
addEventListener('focusout', ({ target }) => {
  const element = target as Element
  holder = element.closest?.('[inert], :disabled') && element
  // What a tap takes away, such as its row, leaves the focus to what stands around.
  const goOn = saveFocus(element)
  // A button that is busy may still go.
  if (!holder) watcher?.disconnect()
  setTimeout(() => element.isConnected || goOn())
})

/** For a screen whose title comes with the site's answer. One that has loaded without any begins at its first button. */
export function focusTitle(isLoaded = false): void {
  // While a window is fading away, the focus waits for what has opened it.
  if ([...document.querySelectorAll(OVERLAYS)].at(-1)?.ariaHidden) return
  giveFocus()
  if (isLoaded) giveFocus(document.querySelector<HTMLElement>('.screen button'))
}

/** A new screen is read out from its title on. When the member comes back to one, the focus is where it was. */
export function keepFocusPlace(): void {
  let goOn: () => void = focusTitle
  // A text box with the focus would bring up the phone's keyboard.
  const note = () => (goOn = findHolder()?.matches('.screen :is(a, button)') ? saveFocus() : focusTitle)
  whileOpen(() => screenCloses.add(note))
  onActivated(() => goOn())
}
