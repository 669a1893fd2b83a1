import { onMounted, onScopeDispose } from 'vue'
import type { Id } from '@/global/request/values'
import type { FeedController } from './feed-list'

const SCROLL_ENDS_AFTER = 250
/** Posts that come into sight within this time share one request. */
const GATHER_FOR = 1000

/**
 * Keeps the posts in sight up to date: asks the site for changes each time that the member stops scrolling. A response
 * that arrives while they scroll is applied once they stop, so that nothing moves under their finger.
 */
export function keepPostsFresh(feed: FeedController, getList: () => HTMLElement): void {
  let scrollArea: HTMLElement | undefined
  /** Set while the member is scrolling. */
  let scrollTimer: ReturnType<typeof setTimeout> | undefined
  /** The posts that were in sight since the last request. */
  const seenIds = new Set<Id>()
  let requestTimer: ReturnType<typeof setTimeout> | undefined
  /** Applies a response that has arrived while the member was scrolling. */
  let delayedUpdate: (() => void) | undefined

  function restartScrollTimer() {
    clearTimeout(scrollTimer)
    scrollTimer = setTimeout(refreshAfterScroll, SCROLL_ENDS_AFTER)
  }

  function refreshAfterScroll() {
    scrollTimer = undefined
    // Comes before the delayed update. If that removes posts, their rows remain on the screen for a moment.
    findPostsInSight().forEach(post => seenIds.add(post.getId()))
    if (seenIds.size) requestTimer ??= setTimeout(refreshSeenPosts, GATHER_FOR)
    delayedUpdate?.()
    delayedUpdate = undefined
  }

  function findPostsInSight() {
    const screen = scrollArea!.getBoundingClientRect()
    const isInSight = (row: Element) => {
      const { top, bottom } = row.getBoundingClientRect()
      return bottom > screen.top && top < screen.bottom
    }
    // The first row stands for the first post, and so on. Posts further down may have no row yet.
    const rows = getList().querySelector('ul')!.children
    return feed.items.slice(0, rows.length).filter((_post, i) => isInSight(rows[i]!))
  }

  async function refreshSeenPosts() {
    requestTimer = undefined
    const aFeedId = [...seenIds]
    seenIds.clear()
    const showChanges = await feed.loadChanges(aFeedId)
    if (!showChanges) return
    const isScrolling = scrollTimer !== undefined
    if (isScrolling) delayedUpdate = showChanges
    else showChanges()
  }

  onMounted(async () => {
    scrollArea = await getList().closest('ion-content')?.getScrollElement()
    if (feed.isGone) return
    scrollArea?.addEventListener('scroll', restartScrollTimer, { passive: true })
  })
  onScopeDispose(() => {
    scrollArea?.removeEventListener('scroll', restartScrollTimer)
    clearTimeout(scrollTimer)
    clearTimeout(requestTimer)
  })
}
