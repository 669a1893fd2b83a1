import { onScopeDispose } from 'vue'

/** Brings the field that is being filled in to the middle, with its label. */
export const showField = () => document.activeElement?.closest('.field')?.scrollIntoView({ block: 'center' })

/** An opening keyboard makes the window smaller. */
export function keepFieldInSight(): void {
  window.addEventListener('resize', showField)
  onScopeDispose(() => window.removeEventListener('resize', showField))
}
