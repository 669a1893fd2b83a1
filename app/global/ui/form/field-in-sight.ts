import { onScopeDispose } from 'vue'

/** Scrolls the field that has the focus to the middle of the screen, with its label. */
export const showField = () => document.activeElement?.closest('.field')?.scrollIntoView({ block: 'center' })

/** When the keyboard opens, the window becomes smaller, and might hide the field in which the member is typing. */
export function keepFieldInSight(): void {
  window.addEventListener('resize', showField)
  onScopeDispose(() => window.removeEventListener('resize', showField))
}
