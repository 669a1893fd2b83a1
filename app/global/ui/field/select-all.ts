/** For the focus event of a field whose text is to be replaced. Safari would drop the selection when the finger leaves. */
export function selectAll({ target }: Event): void {
  const input = target as HTMLInputElement
  input.select()
  input.addEventListener('mouseup', event => event.preventDefault(), { once: true })
}
