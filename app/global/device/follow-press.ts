/*
 * Moves the focus to a button or link that a screen reader has pressed. On an iPhone the reader taps what is in the
 * middle of the button, such as its icon, so the button itself would get no focus.
 */

/**
 * Whether a screen reader is pressing something. The `detail` of its `mousedown` is 0, while that of a finger counts
 * the taps. A prevented `mousedown` doesn't count, because the focus must then stay where it is. The keyboard's "Go"
 * causes a click without a `mousedown`, so it isn't taken for a screen reader.
 */
let isScreenReader = false
addEventListener('mousedown', ({ detail, defaultPrevented }) => (isScreenReader = !detail && !defaultPrevented))

function focusPressed({ target }: MouseEvent) {
  const pressed = (target as Element).closest?.<HTMLElement>('a, button')
  if (isScreenReader) pressed?.focus({ preventScroll: true, focusVisible: false })
  isScreenReader = false
}
addEventListener('click', focusPressed, true)
