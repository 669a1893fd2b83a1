/*
 * A member who taps the same place twice means what lay there first, and not what the first tap has led to: another
 * screen, a row of a menu, a button that says the opposite by now. So whatever appears under the last tap is covered
 * for a moment.
 */

const COVERED_MILLISECONDS = 300

let lastTap: PointerEvent | undefined
let rowsBefore = 0
function noteTap(event: PointerEvent) {
  lastTap = event
  rowsBefore = countRows(event)
}
addEventListener('pointerdown', noteTap, true)

const cover = document.createElement('div')
// Larger than a point: a thumb that taps twice doesn't hit the same pixel.
cover.style.cssText = 'position: fixed; z-index: 99999; width: 60px; height: 60px; margin: -30px'
// The text field in which the member is typing keeps the focus.
cover.addEventListener('mousedown', event => event.preventDefault())
// A finger that lands on the cover may be about to scroll what lies below, which only works if the cover lets it
// through. Whether it was a tap is known when it's lifted: then the cover is there again, and takes the click.
const letScroll = ({ type }: Event) => (cover.style.pointerEvents = type === 'touchstart' ? 'none' : '')
for (const type of ['touchstart', 'touchend', 'touchcancel']) cover.addEventListener(type, letScroll, { passive: true })
let clock: Animation | undefined

export function coverTap(): void {
  if (!lastTap) return
  cover.style.left = `${lastTap.clientX}px`
  cover.style.top = `${lastTap.clientY}px`
  // Once put in anew, it would let taps through until the next frame in WebKit, the engine of iPhones.
  if (!cover.isConnected) document.body.append(cover)
  clock?.cancel()
  // Unlike a timer, an animation begins only when the browser has drawn what has changed.
  clock = cover.animate([], COVERED_MILLISECONDS)
  clock.onfinish = () => cover.remove()
}

export function coverTapIfChanged(): void {
  if (lastTap && document.elementFromPoint(lastTap.clientX, lastTap.clientY) !== lastTap.target) coverTap()
}

/** A second tap on one of these would undo the first. */
const SWITCHES = '[aria-expanded], [aria-pressed], [aria-checked], [type=checkbox], ion-toggle'

/** Those of the list in which the button stands. Once a tap has removed one, the same button may belong to the next. */
const countRows = ({ target }: Event) =>
  (target as Element).closest?.('button')?.parentElement?.parentElement?.childElementCount ?? 0

function coverAfterClick(event: Event) {
  if ((event.target as Element).closest?.(SWITCHES) || countRows(event) < rowsBefore) coverTap()
  else coverTapIfChanged()
}
// Later, because the screen has yet to be drawn anew.
addEventListener('click', event => setTimeout(() => coverAfterClick(event)), true)
