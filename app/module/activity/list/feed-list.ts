import { ListController } from '@/global/base/list/list-controller'
import type { ListSettings } from '@/global/base/list/list-settings'
import { byRange, type Query } from '@/global/base/list/paging'
import { isSet } from '@/global/request/values'
import { toAddress, toHashtagHref } from '@/global/navigation/address'
import { isOutdated } from '@/global/request/changes'
import { type Fields, Post } from '../post/post'

/**
 * The posts that a query finds, drawn by `FeedList`. Pulling the screen down brings newer ones where its page has
 * `:refresh="feed.refresh"`.
 *
 *     const feed = new FeedController({ sItemType: 'event', iItemId, iAmountOfFeed: 5, iMinId: 0, iMaxId: 0 })
 */
export class FeedController extends ListController<Post> {
  /** The site sorts this feed by hashtags, among others. */
  isAdvFeed = false

  constructor(query: Query, settings: Partial<ListSettings<Post>> = {}) {
    super({
      apiService: 'feed/fetch',
      itemModel: Post,
      query,
      // Not the ids of 0 with which other lists begin: the feed's query says itself whether it has them.
      paging: { ...byRange, start: first => (first.sAction = 'more') },
      noMoreText: 'No more activities',
      cache: false,
      ...settings,
    })
  }

  /**
   * Takes over what has become of some posts, by their ids: a changed one changes where it stands. What was `asked` for
   * before the member did something may lack that.
   */
  update(states: Record<string, Fields | 'deleted'>, asked: number): void {
    if (isOutdated(asked)) return
    for (const post of [...this.items]) {
      const state = states[String(post.getId())]
      if (state === 'deleted') this.remove(post.getId())
      else if (state && (!state.etag || state.etag !== post.etag)) post.merge(state)
    }
  }

  /** A post of a group opens as one of that group. */
  getPostUrl(post: Post): string {
    const { sItemType, iItemId } = this.getBaseQuery()
    return sItemType && iItemId ? toAddress(post.getType(), post.getId(), sItemType, iItemId) : post.getUrl()
  }

  /** A tapped hashtag leads nowhere on a site that doesn't sort by them. */
  filterHashTag(tag: string, post: Post): void {
    if (this.isAdvFeed || isSet(post.isAdvFeed)) this.showHashtag(tag)
  }

  protected showHashtag(tag: string): void {
    this.goToPage(toHashtagHref(tag))
  }
}
