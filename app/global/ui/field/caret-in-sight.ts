import { onMounted, onScopeDispose } from 'vue'

const SPACE = 12

/**
 * Keeps the line that is being typed in sight when the keyboard, or what comes up over it, takes room away. `getCopy`
 * is an element that draws the same text: browsers don't tell where the caret is.
 */
export function keepCaretInSight(getBox: () => HTMLTextAreaElement, getCopy: () => HTMLElement): void {
  let area: HTMLElement | undefined

  const sizes = new ResizeObserver(() => {
    const box = getBox()
    if (document.activeElement !== box) return
    const hidden = findBottom(getCopy(), box.selectionEnd) + SPACE - area!.getBoundingClientRect().bottom
    if (hidden > 0) area!.scrollTop += hidden
  })

  onMounted(async () => {
    area = await getBox().closest('ion-content')?.getScrollElement()
    if (area) sizes.observe(area)
  })
  onScopeDispose(() => sizes.disconnect())
}

function findBottom(copy: HTMLElement, place: number): number {
  const texts = document.createTreeWalker(copy, NodeFilter.SHOW_TEXT)
  let rest = place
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
