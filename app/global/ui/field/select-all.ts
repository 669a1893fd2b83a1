/** The field in which the member was when they left the app: for the page, the focus is still there. Else no field. */
let left: Element | null = null

/** For the focus event of a field whose text is to be replaced. Safari would drop the selection when the finger leaves. */
export function selectAll({ target }: Event): void {
  const input = target as HTMLInputElement
  input.addEventListener('blur', () => (left = document.activeElement), { once: true })
  // The app is back, and the member goes on typing.
  if (left === input) return
  input.select()
  input.addEventListener('mouseup', event => event.preventDefault(), { once: true })
}
