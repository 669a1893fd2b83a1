import { nextTick, onBeforeUpdate, onMounted, onScopeDispose, onUpdated } from 'vue'

/** So near to the end counts as the end. */
const NEAR = 60

/**
 * The row in the middle of the screen, or the last one where something else follows the list there. Looked for by where the
 * rows are: while an alert or an upload covers them, the browser finds none at that point. There may be thousands.
 */
function findRow(list: HTMLElement | null): Element | undefined {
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
 * For a list that grows upwards: what is being read stays where it is when rows come above it, and the end stays in sight
 * while it is, whatever comes, grows, or takes room away. Answers what leads there.
 */
export function keepReadingPlace(
  getList: () => HTMLElement | null,
  findScroller: () => Promise<HTMLElement> | undefined,
): () => Promise<void> {
  let area: HTMLElement | undefined
  /** How far the area could be scrolled when it was last looked at, and how wide it was. */
  let end = 0
  let width = 0
  let isAtEnd = true
  let row: Element | null | undefined
  let top = 0

  // As it is seen: some browsers keep the place by themselves, except at the very top.
  const getTop = () => row?.getBoundingClientRect().top ?? 0
  const look = () => {
    // A phone that is turned breaks all lines anew, and the browser scrolls along: that isn't the member.
    if (area?.clientWidth === width) isAtEnd = area.scrollTop >= end - NEAR
  }
  const stay = () => {
    if (!area) return
    end = area.scrollHeight - area.clientHeight
    width = area.clientWidth
    const shift = row?.isConnected ? getTop() - top : 0
    if (isAtEnd) area.scrollTop = end
    // Not even by nothing: that would end a scroll that is under way.
    else if (shift) area.scrollTop += shift
    row = undefined
  }
  const sizes = new ResizeObserver(() => {
    // Another screen is open.
    if (!area?.isConnected) return
    look()
    stay()
  })

  onMounted(async () => {
    area = await findScroller()
    const list = getList()
    // Its screen may have closed meanwhile.
    if (!area || !list) return
    sizes.observe(area)
    sizes.observe(list)
    area.addEventListener('scroll', look, { passive: true })
  })
  onBeforeUpdate(() => {
    look()
    // Rows may come before the list has been drawn for the first time.
    row = findRow(getList()) ?? getList()?.lastElementChild
    top = getTop()
  })
  onUpdated(stay)
  onScopeDispose(() => {
    sizes.disconnect()
    area?.removeEventListener('scroll', look)
  })
  return async () => {
    await nextTick()
    area?.scrollTo({ top: area.scrollHeight, behavior: 'smooth' })
  }
}

/** For a list that grows downwards: the row in the middle of the screen stays there when others go or come above it. */
export function keepRow(
  getList: () => HTMLElement | null,
  findScroller: () => Promise<HTMLElement> | undefined,
): undefined {
  let area: HTMLElement | undefined
  let row: Element | null | undefined
  let top = 0
  onMounted(async () => void (area = await findScroller()))
  onBeforeUpdate(() => {
    row = findRow(getList())
    top = row?.getBoundingClientRect().top ?? 0
  })
  onUpdated(() => {
    const shift = row?.isConnected ? row.getBoundingClientRect().top - top : 0
    // At once: the list looks next which rows are in sight.
    if (shift && area?.scrollTop) area.scrollTop += shift
  })
}
