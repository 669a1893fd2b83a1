/**
 * Scrolls the focused field, with its label, to the middle of the screen. A field that is too high for that is scrolled only
 * until it fills the screen, because its first line or the line that the member has tapped might go out of sight. A box
 * without a label is only scrolled into view.
 */
export function centreFocusedField(): void {
  const focused = document.activeElement
  const field = focused?.closest('.field')
  const boxWithoutLabel = focused?.closest('.keyboard-bar, input')
  if (!field) {
    boxWithoutLabel?.scrollIntoView({ block: 'nearest' })
    return
  }
  const visibleHeight = field.closest('ion-content')?.clientHeight ?? innerHeight
  field.scrollIntoView({ block: field.clientHeight < visibleHeight ? 'center' : 'nearest' })
}

/**
 * Keeps the focused field in view when the keyboard opens, which makes the window smaller. Only Android scrolls to the
 * field by itself.
 */
export const keepFieldInSight = (): void => addEventListener('resize', centreFocusedField)
