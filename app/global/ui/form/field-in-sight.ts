/**
 * Scrolls the focused field, with its label, to the middle of the screen. If the field is too high for that, only the place
 * where the member writes is scrolled into view: one of a poll's answers, or a paragraph of a formatted text. The same goes
 * for a box without a label.
 */
export function centreFocusedField(): void {
  const focused = document.activeElement
  const field = focused?.closest('.field')
  const visibleHeight = focused?.closest('ion-content')?.clientHeight ?? innerHeight
  if (field && field.clientHeight < visibleHeight) {
    field.scrollIntoView({ block: 'center' })
    return
  }
  const caretNode = focused?.matches('.rich-box') ? getSelection()?.anchorNode : undefined
  // In an empty paragraph, the caret isn't in a text, but in the paragraph itself.
  const paragraph = caretNode instanceof Element ? caretNode : caretNode?.parentElement
  const box = paragraph || focused?.closest('.keyboard-bar, input, .field')
  box?.scrollIntoView({ block: 'nearest' })
}

/**
 * Keeps the focused field in view when the keyboard opens, which makes the window smaller. Only Android scrolls to the
 * field by itself.
 */
export const keepFieldInSight = (): void => addEventListener('resize', centreFocusedField)
