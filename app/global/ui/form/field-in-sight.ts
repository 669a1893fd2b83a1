import { onScopeDispose } from 'vue'

/**
 * Scrolls the field that has the focus to the middle of the screen, with its label. In the middle of a text that is higher
 * than the screen, the member wouldn't find the line that they have tapped.
 */
export function showField(): void {
  const field = document.activeElement?.closest('.field')
  if (field && field.clientHeight < innerHeight) field.scrollIntoView({ block: 'center' })
}

/** When the keyboard opens, the window becomes smaller, and might hide the field in which the member is typing. */
export function keepFieldInSight(): void {
  window.addEventListener('resize', showField)
  onScopeDispose(() => window.removeEventListener('resize', showField))
}
