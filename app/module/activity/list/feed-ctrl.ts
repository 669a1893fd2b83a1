import { ListController } from '@/global/base/ListController'
import type { ListSettings } from '@/global/base/list-settings'
import { byRange, type Query } from '@/global/base/paging'
import { isSet } from '@/global/base/values'
import { toHashtagHref } from '@/global/navigation/address'
import { mayLackChange } from '@/global/request/changes'
import { $globalData } from '@/global/session/global-data'
import { forgetScrollPlace } from '@/global/ui/page/scroll-place'
import { type Fields, NEW_POST, Post } from '../model/post'
import { isGone, takeSeen } from '../post/own-screen'

/**
 * The posts that a query finds. Whoever holds it decides what that is, and what may happen: `FeedList` keeps them up to
 * date where it's told to, and pulling the screen down brings newer ones where its frame has `:refresh="feed.refresh"`.
 *
 *     const feed = new FeedCtrl({ sItemType: 'event', iItemId, iAmountOfFeed: 5, iMinId: 0, iMaxId: 0 })
 */
export class FeedCtrl extends ListController<Post> {
  /** The site sorts this feed by hashtags, among others. */
  isAdvFeed = false

  constructor(query: Query, settings: Partial<ListSettings<Post>> = {}) {
    super({
      apiService: 'feed/fetch',
      itemModel: Post,
      getQueryData: () => query,
      // The site takes a feed without ids as well: the query says whether it begins with them.
      paging: { ...byRange, start: first => (first.sAction = 'more') },
      noMoreText: 'No more activities',
      cache: false,
      ...settings,
    })
  }

  /** What the member did on a post's own screen holds in the list that they come back to. */
  override open(): boolean {
    const isBack = super.open()
    if (!isBack) return false
    const { upTo } = this
    for (const post of this.items.filter(isGone)) this.remove(post.getId())
    // What the member has written since is still missing.
    this.upTo = upTo
    for (const post of this.items) post.merge(takeSeen(post))
    return true
  }

  /** For a feed that `stays`: whoever comes back from writing finds their post at its top. */
  openAgain(): void {
    if (!this.open() || !(this.upTo < $globalData.get<number>(NEW_POST)!)) return
    forgetScrollPlace()
    void this.refresh()
  }

  /**
   * Takes over what has become of some posts, by their ids: a changed one changes where it stands. What was `asked` for
   * before the member did something may lack that.
   */
  update(states: Record<string, Fields | 'deleted'>, asked: number): void {
    if (mayLackChange(asked)) return
    for (const post of [...this.items]) {
      const state = states[String(post.getId())]
      if (state === 'deleted') this.remove(post.getId())
      else if (state && (!state.etag || state.etag !== post.etag)) post.merge(state)
    }
  }

  /** A tapped hashtag leads nowhere on a site that doesn't sort by them. */
  filterHashTag(tag: string, post: Post): void {
    if (this.isAdvFeed || isSet(post.isAdvFeed)) this.showHashtag(tag)
  }

  protected showHashtag(tag: string): void {
    this.goToPage(toHashtagHref(tag))
  }
}
