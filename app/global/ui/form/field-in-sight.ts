/**
 * Scrolls the field that has the focus to the middle of the screen, with its label. In the middle of a text that is higher
 * than the screen, the member wouldn't find the line that they have tapped. A box without a label only has to be seen.
 */
export function scrollToFocusedField(): void {
  const box = document.activeElement
  const field = box?.closest('.field')
  if (field && field.clientHeight < innerHeight) field.scrollIntoView({ block: 'center' })
  if (!field) box?.closest('.keyboard-bar, input')?.scrollIntoView({ block: 'nearest' })
}

/**
 * When the keyboard opens, the window becomes lower, and might hide the field in which the member is typing. Only Android
 * scrolls there by itself.
 */
export const keepFieldInSight = (): void => addEventListener('resize', scrollToFocusedField)
