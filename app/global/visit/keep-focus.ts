import { onActivated, onBeforeUpdate, onUpdated } from 'vue'
import '@/global/device/follow-press'
import { screenCloses, whileScreenOpen } from './while-open'

/*
 * Manages the focus, so that those who use a keyboard or a screen reader don't lose their place:
 * - When a window, a sheet or a menu closes, the focus returns to the element that has opened it: `saveFocus`.
 * - When the focused element is removed, such as a row that is deleted, the focus moves to something next to it.
 * - A new screen has the focus on its title. When the member comes back to a screen, it's where they left it:
 *   `restoreFocusOnReturn`.
 */

export const BOXES = 'input, textarea, .rich-box'
const OVERLAYS = ':is(ion-modal, ion-alert, ion-action-sheet)'
/** Where the focus can be. A window that isn't open yet has the class `overlay-hidden`. */
const PLACES = `.screen, ion-app > .menu.shown, ${OVERLAYS}:not([aria-hidden], .overlay-hidden)`
/** False for an element that was removed, or is in a window that is fading out. */
const isStillShown = (element: Element) => element.isConnected && !element.closest(`${OVERLAYS}[aria-hidden]`)

/** An element that lost the focus only because it was disabled, such as a field while its form is being sent. */
let disabledElement: Element | null = null
const findFocused = () => disabledElement ?? document.activeElement
/** Whether the focused element has a visible frame. After a tap it has none, and gets none when the focus returns to it. */
let hasFrame = false

/**
 * For each window or sheet: the element that has opened it, then others that get the focus if that one is gone. If a
 * row of a sheet opens a dialog, the sheet is gone when the dialog closes, so the focus returns to what had opened the
 * sheet.
 */
const openers = new WeakMap<Element, HTMLElement[]>()
export const saveOpener = (overlay: Element) => void openers.set(overlay, findFocusCandidates(findFocused()))

/**
 * Returns the element and those that can get the focus if it's removed, nearest first: the next row of a list, then the
 * elements around it.
 */
function findFocusCandidates(element: Element | null): HTMLElement[] {
  if (!element || element.matches('body, ion-app, .screen')) return []
  const candidates = [element]
  const neighbourRow = element.matches('li') && (element.nextElementSibling ?? element.previousElementSibling)
  if (neighbourRow) candidates.push(neighbourRow)
  // A window is followed by what has opened it, and not by the elements around it.
  const outside = openers.get(element) ?? findFocusCandidates(element.parentElement)
  return [...candidates, ...outside] as HTMLElement[]
}

/** Returns what can get the focus in a candidate: the candidate itself if it's a link or a button, or the first one in it. */
function findLinkOrButton(candidate: HTMLElement): HTMLElement | null {
  if (candidate.matches('a, button:enabled')) return candidate
  // If the candidate has the whole content of a screen or window, the title there gets the focus, and not the first button.
  if (candidate.matches(':has(ion-content)')) return null
  // Links with a `tabindex` are pictures beside a link that leads to the same place.
  return candidate.querySelector<HTMLElement>(':is(a, button:enabled):not([tabindex])')
}

/**
 * Remembers which element has the focus, and returns a function that gives it back. If the element is gone by then, such as
 * a button in a bar that has closed, something next to it gets the focus.
 */
export function saveFocus(from = findFocused()): () => void {
  const [element, ...others] = findFocusCandidates(from)
  const hadFrame = hasFrame
  const selection = getSelection()!
  // In a formatted text, an iPhone doesn't restore the cursor's position by itself.
  const cursor = from?.matches('.rich-box') && selection.rangeCount ? selection.getRangeAt(0) : undefined
  return () => {
    if (element && isStillShown(element)) return ensureFocus(element, hadFrame, cursor)
    const target = others.filter(isStillShown).map(findLinkOrButton).find(Boolean)
    // A text box has a frame even after a tap. Another element that gets the focus in its place is drawn without one.
    const wasTextBox = !!element?.matches(BOXES)
    ensureFocus(target, hadFrame && !wasTextBox)
  }
}

/**
 * Gives the focus to an element on the topmost screen or window, or to its title if the element isn't there. Does nothing if
 * something there has the focus already.
 */
function ensureFocus(preferred?: HTMLElement | null, focusVisible = false, cursor?: Range): void {
  const { activeElement } = document
  // The focus may still be in a menu that is closing. That doesn't count.
  if (activeElement?.closest('.screen, [id^=ion-overlay]') && isStillShown(activeElement)) return
  const top = [...document.querySelectorAll(PLACES)].at(-1)
  const title = top?.querySelector<HTMLElement>(':is(h1, h2):not(:empty)')
  if (title) title.tabIndex = -1
  const element = preferred && top?.contains(preferred) ? preferred : title
  element?.focus({ preventScroll: true, focusVisible })
  if (!cursor || element !== preferred) return
  const selection = getSelection()!
  selection.removeAllRanges()
  selection.addRange(cursor)
}

/** Notices when the focused element is removed, because iPhones send no `focusout` event then. */
let watcher: MutationObserver | undefined

addEventListener('focusin', ({ target }) => {
  const element = target as Element
  disabledElement = null
  hasFrame = element.matches(':focus-visible')
  const restoreFocus = saveFocus(element)
  watcher?.disconnect()
  watcher = new MutationObserver((_, watcher) => {
    if (element.isConnected) return
    watcher.disconnect()
    restoreFocus()
  })
  watcher.observe(document, { childList: true, subtree: true })
})
addEventListener('focusout', ({ target }) => {
  const element = target as Element
  const isDisabled = !!element.closest?.('[inert], :disabled')
  disabledElement = isDisabled ? element : null
  // Other rows may stand beside the element than when it got the focus.
  const restoreFocus = saveFocus(element)
  // An element that was only disabled, such as a busy button, is still watched, because it may be removed afterwards.
  if (!isDisabled) watcher?.disconnect()
  // The element may lose the focus because a tap has removed it, for example with its row. This doesn't wait longer, because
  // the tap may also open a window, which later returns the focus to where it is now.
  queueMicrotask(() => {
    if (!element.isConnected) restoreFocus()
  })
})

/**
 * To be called by a list. A row that moves to another place there, such as an answered conversation to the top, loses the
 * focus, because the browser removes it for a moment. This gives the focus back.
 */
export function keepFocusOfMovedRows(getList: () => HTMLElement | null): void {
  let focused: Element | null
  let restoreFocus: () => void
  onBeforeUpdate(() => {
    focused = document.activeElement
    restoreFocus = saveFocus(focused)
  })
  onUpdated(() => {
    if (getList()?.contains(focused)) restoreFocus()
  })
}

/**
 * Gives the focus to the screen's title, unless something there has it already. To be called again once the title is
 * there, if that has to load. With `orFirstButton`, the screen's first button gets the focus if there is no title.
 */
export function focusTitle(orFirstButton = false): void {
  const topOverlay = [...document.querySelectorAll(OVERLAYS)].at(-1)
  // While a window is fading out, the focus is about to return to the element that has opened it.
  if (topOverlay && !isStillShown(topOverlay)) return
  ensureFocus()
  // This changes nothing if the title has got the focus.
  if (orFirstButton) ensureFocus(document.querySelector<HTMLElement>('.screen button'))
}

/**
 * To be called by a screen. When it's new, its title gets the focus, so that a screen reader begins there. When the member
 * comes back to it, the link or button that had the focus gets it again.
 */
export function restoreFocusOnReturn(): void {
  let restoreFocus: () => void = focusTitle
  // A text box doesn't get the focus again, because that would open the phone's keyboard.
  const saveFocusedLink = () => {
    const isLink = findFocused()?.matches('.screen :is(a, button)')
    restoreFocus = isLink ? saveFocus() : focusTitle
  }
  whileScreenOpen(() => screenCloses.add(saveFocusedLink))
  onActivated(() => restoreFocus())
}
