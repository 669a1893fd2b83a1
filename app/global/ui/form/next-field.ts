/**
 * Makes the keyboard's Enter key lead to the next field in all forms, and send the form only from the last one. The key is
 * labelled "Next" or "Go" accordingly. Fields with another `enterkeyhint`, such as "search" or "send", aren't changed. In
 * a text of several lines the key starts a new line, unless the field has the hint "next".
 */
export function listenToEnterKey(): void {
  // On `pointerdown`, because an iPhone reads the key's label before the field gets its focus event.
  document.addEventListener('pointerdown', ({ target }) => labelEnterKeys((target as Element).closest('form')))
  // Not "keydown", which is also sent when Enter only ends a word that is being composed, as in Japanese.
  document.addEventListener('keypress', focusNextField)
}

/** Doesn't use `checkVisibility`, because older phones lack that. */
const isShown = (field: Element) => field.getClientRects().length > 0

/**
 * Returns the fields that can get the focus, even those without a keyboard, such as lists. If the form has photos or a tick
 * box below them, the last element is the button or the tick box there, so that the form isn't sent without it.
 */
function findFocusableFields(form: HTMLFormElement): HTMLElement[] {
  const fields = [...form.querySelectorAll<HTMLElement>('.input:enabled, .rich-box')].filter(isShown)
  const lastPart = fields.at(-1)?.closest('[data-field]')
  const control = lastPart?.nextElementSibling?.querySelector<HTMLElement>('button, input')
  return control ? [...fields, control] : fields
}

/** This is set as an attribute, because some browsers lack the property `enterKeyHint`. */
const HINT = 'enterkeyhint'

function advancesOnEnter(field: Element): field is HTMLInputElement | HTMLTextAreaElement {
  // May be the hint that `labelEnterKeys` has set earlier.
  const hint = field.getAttribute(HINT)
  return hint ? ['next', 'go'].includes(hint) : field instanceof HTMLInputElement
}

function labelEnterKeys(form: HTMLFormElement | null) {
  if (!form) return
  const fields = findFocusableFields(form)
  for (const field of fields)
    if (advancesOnEnter(field)) field.setAttribute(HINT, field === fields.at(-1) ? 'go' : 'next')
}

function focusNextField(event: KeyboardEvent) {
  const field = event.target as Element
  if (event.key !== 'Enter' || !advancesOnEnter(field) || !field.form) return
  labelEnterKeys(field.form)
  const fields = findFocusableFields(field.form)
  // A tick box or one of several choices. From there, a browser would send the whole form.
  if (!field.matches('.input')) return event.preventDefault()
  const next = fields[fields.indexOf(field) + 1]
  // From a text area, the browser doesn't send the form.
  const isSentByBrowser = !next && field instanceof HTMLInputElement
  if (isSentByBrowser) return
  event.preventDefault()
  if (next) next.focus()
  else field.form.dispatchEvent(new Event('submit', { cancelable: true }))
}
