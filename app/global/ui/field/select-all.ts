/** True if the last field lost the focus because the member left the app. On their return, it gets the focus again. */
let hasLeftApp = false

/**
 * Selects all text in a field when it gets the focus, so that typing replaces it. Safari would drop the selection when the
 * finger is lifted, so this prevents that.
 */
export function selectAll({ target }: Event): void {
  const input = target as HTMLInputElement
  input.addEventListener('blur', () => (hasLeftApp = !document.hasFocus()), { once: true })
  // After a return to the app, the member wants to go on typing where they stopped, so nothing is selected.
  if (hasLeftApp) return
  input.select()
  input.addEventListener('mouseup', event => event.preventDefault(), { once: true })
}
