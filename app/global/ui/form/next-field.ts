/**
 * In all forms, the keyboard's Enter key leads to the next field, and sends the form only from the last one. The
 * keyboard names it "Next" and "Go" accordingly. A field with another `enterkeyhint`, such as "search" or "send", isn't
 * changed. In a text of several lines the key begins a new one, unless the field asks for "next".
 */
export function startEnterKey(): void {
  // At the tap, because an iPhone reads the name of the key before the field gets its focus event.
  document.addEventListener('pointerdown', ({ target }) => nameKeys((target as Element).closest('form')))
  // Not "keydown", which is also sent when Enter only ends a word that is being composed, as in Japanese.
  document.addEventListener('keypress', goOn)
}

/** Not `checkVisibility`, which older phones don't know: there the first field would send the form. */
const isShown = (field: Element) => field.getClientRects().length > 0

/** All fields of the form, also those without a keyboard, such as lists. */
const getFields = (form: HTMLFormElement) =>
  [...form.querySelectorAll<HTMLElement>('.input:enabled, .rich-box')].filter(isShown)

/** The attribute, since not every browser has the property. */
const KEY = 'enterkeyhint'

function isLedOn(field: Element): field is HTMLInputElement | HTMLTextAreaElement {
  const key = field.getAttribute(KEY)
  return key ? ['next', 'go'].includes(key) : field instanceof HTMLInputElement
}

function nameKeys(form: HTMLFormElement | null) {
  if (!form) return
  const fields = getFields(form)
  for (const field of fields) if (isLedOn(field)) field.setAttribute(KEY, field === fields.at(-1) ? 'go' : 'next')
}

function goOn(event: KeyboardEvent) {
  const field = event.target as Element
  if (event.key !== 'Enter' || !isLedOn(field) || !field.form) return
  nameKeys(field.form)
  const fields = getFields(field.form)
  const next = fields[fields.indexOf(field) + 1]
  const isLine = field instanceof HTMLInputElement
  if (!fields.includes(field) || (isLine && !next)) return
  event.preventDefault()
  if (next) next.focus()
  else field.form.dispatchEvent(new Event('submit', { cancelable: true }))
}
