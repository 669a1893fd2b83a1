/**
 * The keyboard's own key leads from field to field and sends the form only from the last one. It's named after what it
 * does. A field whose `enterkeyhint` names something else, such as "search" or "send", keeps its key.
 */
export function startNextKey(): void {
  // An iPhone reads the name before the field hears that it's focused.
  document.addEventListener('pointerdown', ({ target }) => nameKeys((target as Element).closest('form')))
  // Unlike keydown, this doesn't come for a key that only ends a composed word.
  document.addEventListener('keypress', goOn)
}

/** Lists and pickers as well: none is passed over without a word. */
const getFields = (form: HTMLFormElement) =>
  [...form.elements].filter(field => field.matches('.input:enabled') && field.checkVisibility()) as HTMLElement[]

const isLedOn = (field: Element): field is HTMLInputElement =>
  field instanceof HTMLInputElement && ['', 'next', 'go'].includes(field.enterKeyHint)

function nameKeys(form: HTMLFormElement | null) {
  if (!form) return
  const fields = getFields(form)
  for (const field of fields) if (isLedOn(field)) field.enterKeyHint = field === fields.at(-1) ? 'go' : 'next'
}

function goOn(event: KeyboardEvent) {
  const field = event.target as Element
  if (event.key !== 'Enter' || !isLedOn(field) || !field.form) return
  nameKeys(field.form)
  const fields = getFields(field.form)
  const next = fields[fields.indexOf(field) + 1]
  if (!next || !fields.includes(field)) return
  event.preventDefault()
  next.focus()
}
