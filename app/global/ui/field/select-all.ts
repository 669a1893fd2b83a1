/** The active element after the last blur. That's still the same field if the member has left the app, or else the body. */
let lastActive: Element | null = null

/**
 * Selects all text in a field when it gets the focus, so that typing replaces it. Safari would drop the selection when the
 * finger is lifted, so this prevents that.
 */
export function selectAll({ target }: Event): void {
  const input = target as HTMLInputElement
  input.addEventListener('blur', () => (lastActive = document.activeElement), { once: true })
  // The member is back in the app, and goes on typing in the same field.
  if (lastActive === input) return
  input.select()
  input.addEventListener('mouseup', event => event.preventDefault(), { once: true })
}
