/**
 * A screen reader has pressed something. Fingers count their taps, the keyboard's "Go" presses nothing, and
 * `mousedown.prevent` leaves the focus where it is.
 */
let isPressed = false
addEventListener('mousedown', ({ detail, defaultPrevented }) => (isPressed = !detail && !defaultPrevented))

/** An iPhone's screen reader taps what lies in the middle of a button, such as its icon, and the button gets no focus. */
function followPress({ target }: MouseEvent) {
  const pressed = (target as Element).closest?.<HTMLElement>('a, button')
  if (isPressed) pressed?.focus({ preventScroll: true, focusVisible: false })
  isPressed = false
}
addEventListener('click', followPress, true)
