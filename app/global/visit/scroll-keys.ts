/*
 * Makes keys such as "Page Down" scroll the screen wherever the focus is. Browsers only scroll what is around the focus, but
 * on a new screen, the title in the bar has it.
 */

/** How far each key scrolls, as a multiple of the height that is in sight. */
const distances: Record<string, number> = {
  ArrowDown: 0.1,
  ArrowUp: -0.1,
  PageDown: 0.9,
  PageUp: -0.9,
  ' ': 0.9,
  Home: -1e6,
  End: 1e6,
}

const canScroll = (element: EventTarget): boolean =>
  element instanceof Element &&
  element.scrollHeight > element.clientHeight &&
  ['auto', 'scroll'].includes(getComputedStyle(element).overflowY)

/** Returns what scrolls in the middle of the screen, or in the middle of the menu that has the focus. */
function findScrollArea(focused: Element): Element | undefined {
  const menu = focused.closest('[role=dialog]')
  const { x, y, width, height } = menu?.getBoundingClientRect() ?? new DOMRect(0, 0, innerWidth, innerHeight)
  let element = document.elementFromPoint(x + width / 2, y + height / 2)
  while (element) {
    // Ionic scrolls an element inside of `ion-content`.
    const area = element.shadowRoot?.querySelector('[part=scroll]') ?? element
    if (canScroll(area)) return area
    element = element.parentElement
  }
}

/** Whether the key does something else, such as moving the cursor in a text box, or pressing a button. */
function hasOtherUse({ target, key, ctrlKey, metaKey, altKey, defaultPrevented }: KeyboardEvent): boolean {
  const focused = target as Element
  const pressesButton = key === ' ' && focused.matches('button')
  const isForField = focused.matches('input, textarea, select, .rich-box')
  return pressesButton || isForField || ctrlKey || metaKey || altKey || defaultPrevented
}

addEventListener('keydown', event => {
  const distance = distances[event.key]
  if (!distance || hasOtherUse(event)) return
  const scrollsByItself = event.composedPath().some(canScroll)
  const area = scrollsByItself ? undefined : findScrollArea(event.target as Element)
  if (!area) return
  // After a tap in the area, the browser would scroll it, too.
  event.preventDefault()
  const direction = event.key === ' ' && event.shiftKey ? -1 : 1
  area.scrollBy({ top: direction * distance * area.clientHeight, behavior: event.repeat ? 'instant' : 'smooth' })
})
