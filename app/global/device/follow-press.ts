/*
 * Moves the focus to a button, link or switch that a screen reader has pressed. On an iPhone the reader taps what is in the
 * middle of the button, such as its icon, so the button itself would get no focus.
 */

/**
 * Whether a screen reader is pressing something: the `detail` of its `mousedown` is 0, and that of a finger is at least 1. If
 * another listener has prevented the `mousedown`, the focus must stay where it is. The keyboard's "Go" causes a click without
 * a `mousedown`, so this is false.
 */
let isScreenReader = false
addEventListener('mousedown', ({ detail, defaultPrevented }) => (isScreenReader = !detail && !defaultPrevented))

/** Includes the controls that a row can contain. Otherwise the row, which is a link, would get the focus in their place. */
const PRESSED = 'a, button, ion-toggle, input, select, label'

function focusForScreenReader({ target }: MouseEvent) {
  const pressed = (target as Element).closest?.<HTMLElement>(PRESSED)
  if (isScreenReader) pressed?.focus({ preventScroll: true, focusVisible: false })
  isScreenReader = false
}
addEventListener('click', focusForScreenReader, true)
