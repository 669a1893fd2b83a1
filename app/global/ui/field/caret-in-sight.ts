import { onMounted, onScopeDispose } from 'vue'

const SPACE = 12

/**
 * Scrolls to the line with the caret when the keyboard, or a bar above it, opens and would cover that line. `getCopy`
 * returns an element that draws the same text, because browsers don't tell where the caret is in a text area.
 */
export function keepCaretInSight(getBox: () => HTMLTextAreaElement, getCopy: () => HTMLElement): void {
  /** Called with the area in which the screen scrolls, whenever its height changes. */
  const scrollToCaret = ({ target: area }: ResizeObserverEntry) => {
    const box = getBox()
    if (document.activeElement !== box) return
    const caretBottom = findCaretBottom(getCopy(), box.selectionEnd) + SPACE
    const hiddenHeight = caretBottom - area.getBoundingClientRect().bottom
    if (hiddenHeight > 0) area.scrollTop += hiddenHeight
  }
  const sizes = new ResizeObserver(entries => entries.forEach(scrollToCaret))

  onMounted(async () => {
    const area = await getBox().closest('ion-content')?.getScrollElement()
    if (area) sizes.observe(area)
  })
  onScopeDispose(() => sizes.disconnect())
}

function findCaretBottom(copy: HTMLElement, caret: number): number {
  // The copy may highlight some words, each of which is a text node of its own.
  const texts = document.createTreeWalker(copy, NodeFilter.SHOW_TEXT)
  let caretInText = caret
  while (texts.nextNode()) {
    const text = texts.currentNode as Text
    if (caretInText < text.length) {
      const letterAfterCaret = document.createRange()
      letterAfterCaret.setStart(text, caretInText)
      letterAfterCaret.setEnd(text, caretInText + 1)
      return letterAfterCaret.getBoundingClientRect().bottom
    }
    caretInText -= text.length
  }
  return copy.getBoundingClientRect().bottom
}
