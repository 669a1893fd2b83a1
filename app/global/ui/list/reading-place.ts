import { onBeforeUpdate, onMounted, onScopeDispose, onUpdated } from 'vue'

/** In pixels: a list that's scrolled this close to its end counts as being at the end. */
const NEAR = 60

/**
 * Finds the row in the middle of the screen, or the last row if the list ends above the middle. Returns undefined if the list
 * begins below the middle. This compares positions, because `elementFromPoint` finds no row while an alert covers the list.
 * The search is binary, because a list may have thousands of rows.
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
  const firstEndingBelow = rows[from]
  const row = firstEndingBelow ?? list?.lastElementChild
  return row && row.getBoundingClientRect().top <= middle ? row : undefined
}

/**
 * Calls `restore` after each update of the list, with the distance by which the update has moved the row that `findRow` has
 * returned before it. That's measured on the screen, not in the list: if the browser itself has scrolled along when rows were
 * added above, the row hasn't moved, so nothing must be corrected.
 */
function restoreAfterUpdate(findRow: () => Element | null | undefined, restore: (shift: number) => void): void {
  /** The row and its two neighbours, with their positions. Above the first row, the list itself counts. */
  let topsBefore: [Element, number][] = []
  const getTop = (element: Element) => element.getBoundingClientRect().top
  onBeforeUpdate(() => {
    const row = findRow()
    const nearby = [row?.previousElementSibling ?? row?.parentElement, row, row?.nextElementSibling]
    topsBefore = nearby.filter(element => !!element).map(element => [element, getTop(element)])
  })
  onUpdated(() => {
    const remaining = topsBefore.filter(([element]) => element.isConnected)
    const shifts = remaining.map(([element, top]) => getTop(element) - top).sort((a, b) => a - b)
    // The median, because one of the three may have moved to another place in the list, such as an answered conversation to the
    // top. The member stays beside the others.
    restore(shifts[shifts.length >> 1] ?? 0)
  })
}

/**
 * Keeps the place in a list that grows upwards, such as a conversation. What the member is reading doesn't move when rows
 * are added above it. If they are at the end, they stay at the end, even if rows are added there, or if the keyboard takes
 * room away. Returns a function that tells whether they are at the end.
 */
export function keepReadingPlace(
  getList: () => HTMLElement | null,
  findScroller: () => Promise<HTMLElement> | undefined,
): () => boolean {
  let area: HTMLElement | undefined
  let isAtEnd = true
  /** When the place was last restored: how far the list could be scrolled, and its width. */
  let last = { end: 0, width: 0 }

  const updateIsAtEnd = () => {
    // Compares with the last end, because new rows may have moved the end since. Skipped if the width has changed: the list
    // then moves because its lines wrap anew, not because of a scroll.
    if (area?.clientWidth === last.width) isAtEnd = area.scrollTop >= last.end - NEAR
  }
  /** `shift` is how far an update of the list has moved the row that the member is reading. */
  const restoreReadingPlace = (shift = 0) => {
    if (!area) return
    last = { end: area.scrollHeight - area.clientHeight, width: area.clientWidth }
    if (isAtEnd) area.scrollTop = last.end
    // Not if the shift is 0, because even setting the same position would stop a scroll that is under way.
    else if (shift) area.scrollTop += shift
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
  onBeforeUpdate(updateIsAtEnd)
  // A short list, which stands at the bottom of the screen, may begin below the middle. Then the last row serves.
  restoreAfterUpdate(() => findMiddleRow(getList()) ?? getList()?.lastElementChild, restoreReadingPlace)
  onScopeDispose(() => {
    sizes.disconnect()
    area?.removeEventListener('scroll', updateIsAtEnd)
  })
  return () => isAtEnd
}

/**
 * For a list that grows downwards: keeps the row in the middle of the screen there when rows above it come or go. At the top
 * of the list, new rows push the others down, unless the member is writing in one of those, such as a comment on a post.
 * Returns a function that tells whether new rows push the others down.
 */
export function keepMiddleRow(
  getList: () => HTMLElement | null,
  getScroller: () => HTMLElement | undefined,
): () => boolean {
  const isWriting = () => !!getList()?.querySelector<HTMLTextAreaElement>('textarea:focus')?.value
  const isAtTop = () => !getScroller()?.scrollTop && !isWriting()
  restoreAfterUpdate(
    () => findMiddleRow(getList()),
    shift => {
      const area = getScroller()
      // At once, and not in the next frame, because the list is about to check which rows are in sight.
      if (shift && area && !isAtTop()) area.scrollTop += shift
    },
  )
  return isAtTop
}
