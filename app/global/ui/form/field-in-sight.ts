/**
 * Scrolls the focused field, with its label, to the middle of the screen. A field that is higher than the screen stays
 * where it is, because the line that the member has tapped might go out of sight. A box without a label is only scrolled
 * into view.
 */
export function centreFocusedField(): void {
  const focused = document.activeElement
  const field = focused?.closest('.field')
  const boxWithoutLabel = focused?.closest('.keyboard-bar, input')
  if (!field) boxWithoutLabel?.scrollIntoView({ block: 'nearest' })
  else if (field.clientHeight < innerHeight) field.scrollIntoView({ block: 'center' })
}

/**
 * Keeps the focused field in view when the keyboard opens, which makes the window smaller. Only Android scrolls to the
 * field by itself.
 */
export const keepFieldInSight = (): void => addEventListener('resize', centreFocusedField)
