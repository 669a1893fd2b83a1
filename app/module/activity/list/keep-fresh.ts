import { onMounted, onScopeDispose } from 'vue'
import type { Id } from '@/global/base/item/values'
import { getVersion } from '@/global/request/changes'
import type { FeedCtrl } from './feed-ctrl'

/** Without a scroll for so long, the feed has come to rest. */
const REST = 250
/** What comes to rest within so long is asked for at once. */
const GATHERING = 1000

/**
 * Asks the site about the posts that one is looking at, each time that the feed comes to rest.
 * Nothing moves under a finger: a reply that comes while the feed scrolls waits for its next rest.
 */
export function keepFresh(feed: FeedCtrl, getList: () => HTMLElement): void {
  const waiting = new Set<Id>()
  let gathering: ReturnType<typeof setTimeout> | undefined
  let moving: ReturnType<typeof setTimeout> | undefined
  let held: (() => void) | undefined
  let area: HTMLElement | undefined

  function look() {
    const { top, bottom } = area!.getBoundingClientRect()
    const rows = Array.from(getList().querySelector('ul')!.children, row => row.getBoundingClientRect())
    rows.forEach((row, i) => row.bottom > top && row.top < bottom && waiting.add(feed.items[i]!.getId()))
    if (waiting.size) gathering ??= setTimeout(ask, GATHERING)
  }

  async function ask() {
    gathering = undefined
    const ids = [...waiting]
    waiting.clear()
    const reply = await feed.send('feed/refresh', { aFeedId: ids }, { quiet: true, isLoad: true })
    if (!reply) return
    const asked = getVersion()
    const take = () => feed.update(reply, asked)
    if (moving) held = take
    else take()
  }

  function rest() {
    moving = undefined
    look()
    held?.()
    held = undefined
  }

  function move() {
    clearTimeout(moving)
    moving = setTimeout(rest, REST)
  }

  onMounted(async () => {
    area = await getList().closest('ion-content')?.getScrollElement()
    if (feed.isGone) return
    area?.addEventListener('scroll', move, { passive: true })
  })
  onScopeDispose(() => {
    area?.removeEventListener('scroll', move)
    clearTimeout(moving)
    clearTimeout(gathering)
  })
}
