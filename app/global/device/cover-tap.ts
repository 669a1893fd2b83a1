/** Nobody means what has been there for so few milliseconds. */
const MOMENT = 300

let finger: PointerEvent | undefined
addEventListener('pointerdown', event => (finger = event), true)

const cover = document.createElement('div')
// A thumb that taps twice doesn't hit the same pixel.
cover.style.cssText = 'position: fixed; z-index: 99999; width: 60px; height: 60px; margin: -30px'
// What is being typed goes on.
cover.addEventListener('mousedown', event => event.preventDefault())
// A flick moves what lies below. Whether it's a tap is known at its end.
const letThrough = ({ type }: Event) => (cover.style.pointerEvents = type === 'touchstart' ? 'none' : '')
for (const type of ['touchstart', 'touchend', 'touchcancel'])
  cover.addEventListener(type, letThrough, { passive: true })
let clock: Animation | undefined

/**
 * Covers the place of the last tap for a moment. Whoever taps there twice means what lay there first, not what the tap has
 * led to: another screen, a row of a menu, a button that says the opposite by now.
 */
export function coverTap(): void {
  if (!finger) return
  cover.style.left = `${finger.clientX}px`
  cover.style.top = `${finger.clientY}px`
  document.body.append(cover)
  clock?.cancel()
  // It begins with the next drawing, which shows what has changed.
  clock = cover.animate([], MOMENT)
  clock.onfinish = () => cover.remove()
}

/** The same only where something else lies there by now. */
export function coverOther(): void {
  if (finger && document.elementFromPoint(finger.clientX, finger.clientY) !== finger.target) coverTap()
}

/** What a second tap would turn back. */
const TURNS = '[aria-expanded], [aria-pressed], [aria-checked], [type=checkbox], ion-toggle'

// Once the screen has been drawn anew.
addEventListener(
  'click',
  ({ target }) => setTimeout(() => ((target as Element).closest?.(TURNS) ? coverTap() : coverOther())),
  true,
)
