/*
 * Ignores accidental second taps. A member who taps the same place twice means what was there first, and not what the
 * first tap has brought there, such as another screen, a row of a menu or a button that now does the opposite. So an
 * invisible element covers the place of the last tap for a moment.
 */

const COVERED_MILLISECONDS = 300

let lastTap: PointerEvent | undefined
/** How many rows the tapped list had before the tap. If a tap removes a row, the next row's button takes its place. */
let rowsBefore = 0
function rememberTap(event: PointerEvent) {
  lastTap = event
  rowsBefore = countListRows(event)
}
addEventListener('pointerdown', rememberTap, true)

const cover = document.createElement('div')
// Larger than a point: a thumb that taps twice doesn't hit the same pixel.
cover.style.cssText = 'position: fixed; z-index: 99999; width: 60px; height: 60px; margin: -30px'
// A tap on the cover must not take the focus from the text field in which the member is typing.
cover.addEventListener('mousedown', event => event.preventDefault())
// A finger on the cover may be about to scroll the screen below, so the cover lets it through until the finger is lifted. The
// click of a tap only comes after that, so the cover still catches it.
const togglePointerEvents = ({ type }: Event) => (cover.style.pointerEvents = type === 'touchstart' ? 'none' : '')
for (const type of ['touchstart', 'touchend', 'touchcancel'])
  cover.addEventListener(type, togglePointerEvents, { passive: true })
let animation: Animation | undefined

export function ignoreSecondTap(): void {
  if (!lastTap) return
  cover.style.left = `${lastTap.clientX}px`
  cover.style.top = `${lastTap.clientY}px`
  // Added only if it's missing, because on iPhones a new element lets taps through until the next frame.
  if (!cover.isConnected) document.body.append(cover)
  animation?.cancel()
  // An animation, because unlike a timer it starts only when the browser has drawn the change.
  animation = cover.animate([], COVERED_MILLISECONDS)
  animation.onfinish = () => cover.remove()
}

/** Covers the place of the last tap if something else is there by now. */
export function ignoreStrayTap(): void {
  if (lastTap && document.elementFromPoint(lastTap.clientX, lastTap.clientY) !== lastTap.target) ignoreSecondTap()
}

/** Controls on which a second tap would undo the first. */
const SWITCHES = '[aria-expanded], [aria-pressed], [aria-checked], [type=checkbox], ion-toggle'

/** Counts the rows of the list in which the tapped button is. Returns 0 if its row was removed. */
function countListRows({ target }: Event): number {
  const row = (target as Element).closest?.('button')?.parentElement
  return row?.parentElement?.childElementCount ?? 0
}

function blockNextAccidentalTap(event: Event) {
  const isSwitch = (event.target as Element).closest?.(SWITCHES)
  const isRowRemoved = countListRows(event) < rowsBefore
  if (isSwitch || isRowRemoved) ignoreSecondTap()
  else ignoreStrayTap()
}
// Waits until the screen has changed after the click.
addEventListener('click', event => setTimeout(() => blockNextAccidentalTap(event)), true)
