import { onMounted, onScopeDispose } from 'vue'

const SPACE = 12

/**
 * Scrolls to the line with the caret when the keyboard, or a bar above it, opens and would cover that line. `getCopy`
 * returns an element that draws the same text, because browsers don't tell where the caret is in a text area.
 */
export function keepCaretInSight(getBox: () => HTMLTextAreaElement, getCopy: () => HTMLElement): void {
  let area: HTMLElement | undefined

  const sizes = new ResizeObserver(() => {
    const box = getBox()
    if (document.activeElement !== box) return
    const hidden = findCaretBottom(getCopy(), box.selectionEnd) + SPACE - area!.getBoundingClientRect().bottom
    if (hidden > 0) area!.scrollTop += hidden
  })

  onMounted(async () => {
    area = await getBox().closest('ion-content')?.getScrollElement()
    if (area) sizes.observe(area)
  })
  onScopeDispose(() => sizes.disconnect())
}

function findCaretBottom(copy: HTMLElement, caret: number): number {
  const texts = document.createTreeWalker(copy, NodeFilter.SHOW_TEXT)
  let rest = caret
  while (texts.nextNode()) {
    const text = texts.currentNode as Text
    if (rest < text.length) {
      const range = document.createRange()
      range.setStart(text, rest)
      range.setEnd(text, rest + 1)
      return range.getBoundingClientRect().bottom
    }
    rest -= text.length
  }
  return copy.getBoundingClientRect().bottom
}
