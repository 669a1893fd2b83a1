import { onMounted, onScopeDispose } from 'vue'
import type { Id } from '@/global/request/values'
import { getDataVersion } from '@/global/request/changes'
import type { FeedController } from './feed-list'

const SCROLL_ENDS_AFTER = 250
/** Posts that come into sight within this time share one request. */
const GATHER_FOR = 1000

/**
 * Keeps the posts in sight up to date: asks the site for changes each time that the member stops scrolling. A response
 * that arrives while they scroll is applied once they stop, so that nothing moves under their finger.
 */
export function keepPostsFresh(feed: FeedController, getList: () => HTMLElement): void {
  /** The posts that were in sight since the last request. */
  const seenIds = new Set<Id>()
  let askTimer: ReturnType<typeof setTimeout> | undefined
  /** Undefined while the member isn't scrolling. */
  let scrollTimer: ReturnType<typeof setTimeout> | undefined
  /** Applies a response that has arrived while the member was scrolling. */
  let delayedUpdate: (() => void) | undefined
  let scrollArea: HTMLElement | undefined

  function scheduleRefresh() {
    const screen = scrollArea!.getBoundingClientRect()
    const rows = Array.from(getList().querySelector('ul')!.children)
    // There is one row for each of the feed's items.
    rows.forEach((row, i) => {
      const { top, bottom } = row.getBoundingClientRect()
      const isInSight = bottom > screen.top && top < screen.bottom
      if (isInSight) seenIds.add(feed.items[i]!.getId())
    })
    if (seenIds.size) askTimer ??= setTimeout(refreshSeenPosts, GATHER_FOR)
  }

  async function refreshSeenPosts() {
    askTimer = undefined
    const aFeedId = [...seenIds]
    seenIds.clear()
    const reply = await feed.send('feed/refresh', { aFeedId }, { quiet: true, kind: 'load' })
    if (!reply) return
    const version = getDataVersion()
    const update = () => feed.updatePosts(reply, version)
    const isScrolling = scrollTimer !== undefined
    if (isScrolling) delayedUpdate = update
    else update()
  }

  function resumeUpdates() {
    scrollTimer = undefined
    scheduleRefresh()
    delayedUpdate?.()
    delayedUpdate = undefined
  }

  function restartScrollTimer() {
    clearTimeout(scrollTimer)
    scrollTimer = setTimeout(resumeUpdates, SCROLL_ENDS_AFTER)
  }

  onMounted(async () => {
    scrollArea = await getList().closest('ion-content')?.getScrollElement()
    if (feed.isGone) return
    scrollArea?.addEventListener('scroll', restartScrollTimer, { passive: true })
  })
  onScopeDispose(() => {
    scrollArea?.removeEventListener('scroll', restartScrollTimer)
    clearTimeout(scrollTimer)
    clearTimeout(askTimer)
  })
}
