import { onBeforeUpdate, onMounted, onScopeDispose, onUpdated } from 'vue'

/** In pixels: a list that's scrolled this close to its end counts as being at the end. */
const NEAR = 60

/**
 * Finds the row in the middle of the screen, or the last row if the list ends above the middle. This compares positions,
 * because `elementFromPoint` finds no row while an alert covers the list. The search is binary, because a list may have
 * thousands of rows.
 */
function findMiddleRow(list: HTMLElement | null): Element | undefined {
  const rows = list?.children ?? []
  const middle = innerHeight / 2
  let [from, to] = [0, rows.length]
  while (from < to) {
    const half = (from + to) >> 1
    if (rows[half]!.getBoundingClientRect().bottom > middle) to = half
    else from = half + 1
  }
  const row = rows[from] ?? rows[from - 1]
  return row && row.getBoundingClientRect().top <= middle ? row : undefined
}

/**
 * Keeps the place in a list that grows upwards, such as a conversation. What the member is reading doesn't move when rows
 * are added above it. If they are at the end, they stay at the end, even if rows are added there, or if the keyboard takes
 * room away.
 */
export function keepReadingPlace(
  getList: () => HTMLElement | null,
  findScroller: () => Promise<HTMLElement> | undefined,
): void {
  let area: HTMLElement | undefined
  /** How far the list could be scrolled when the place was last restored. */
  let end = 0
  /** The width of the scrolling area when the place was last restored. */
  let width = 0
  let isAtEnd = true
  /** The row that the member is reading. Only set while the list is being updated. */
  let row: Element | null | undefined
  let topBeforeUpdate = 0

  // Measures the position on the screen, not in the list. If the browser itself has scrolled along when rows were added
  // above, the row hasn't moved on the screen, so nothing is corrected.
  const getRowTop = () => row?.getBoundingClientRect().top ?? 0
  const updateIsAtEnd = () => {
    // Skipped if the width has changed: the list then moves because its lines wrap anew, not because of a scroll.
    if (area?.clientWidth === width) isAtEnd = area.scrollTop >= end - NEAR
  }
  const restoreReadingPlace = () => {
    if (!area) return
    end = area.scrollHeight - area.clientHeight
    width = area.clientWidth
    const shift = row?.isConnected ? getRowTop() - topBeforeUpdate : 0
    if (isAtEnd) area.scrollTop = end
    // Not if the shift is 0, because even setting the same position would stop a scroll that is under way.
    else if (shift) area.scrollTop += shift
    row = undefined
  }
  const sizes = new ResizeObserver(() => {
    // While another screen is open, this one has no size.
    if (!area?.isConnected) return
    updateIsAtEnd()
    restoreReadingPlace()
  })

  onMounted(async () => {
    area = await findScroller()
    const list = getList()
    // The screen may have closed meanwhile.
    if (!area || !list) return
    sizes.observe(area)
    sizes.observe(list)
    area.addEventListener('scroll', updateIsAtEnd, { passive: true })
  })
  onBeforeUpdate(() => {
    updateIsAtEnd()
    // `getList` returns null if rows are added before the list has been rendered for the first time.
    row = findMiddleRow(getList()) ?? getList()?.lastElementChild
    topBeforeUpdate = getRowTop()
  })
  onUpdated(restoreReadingPlace)
  onScopeDispose(() => {
    sizes.disconnect()
    area?.removeEventListener('scroll', updateIsAtEnd)
  })
}

/** For a list that grows downwards: keeps the row in the middle of the screen there when rows above it come or go. */
export function keepMiddleRow(
  getList: () => HTMLElement | null,
  findScroller: () => Promise<HTMLElement> | undefined,
): void {
  let area: HTMLElement | undefined
  let row: Element | undefined
  let topBeforeUpdate = 0
  onMounted(async () => {
    area = await findScroller()
  })
  onBeforeUpdate(() => {
    row = findMiddleRow(getList())
    topBeforeUpdate = row?.getBoundingClientRect().top ?? 0
  })
  onUpdated(() => {
    const shift = row?.isConnected ? row.getBoundingClientRect().top - topBeforeUpdate : 0
    // At once, and not in the next frame, because the list is about to check which rows are in sight.
    if (shift && area?.scrollTop) area.scrollTop += shift
  })
}
