import { ListController } from '@/global/base/list/list-controller'
import type { ListSettings } from '@/global/base/list/list-settings'
import { byRange, type Paging, type Query } from '@/global/base/list/paging'
import { type Id, isSet } from '@/global/request/values'
import { toAddress, toHashtagHref } from '@/global/navigation/address'
import { getDataVersion, isOutdated } from '@/global/request/changes'
import { useCommentDraft } from '@/module/comment/comment-thread'
import { type Fields, Post } from '../post/post'

/** Like `byRange`, but the first request has `iMinId` and `iMaxId` only if the feed's own query has them. */
const byPostRange: Paging = { ...byRange, start: query => (query.sAction = 'more') }

/**
 * A list of posts, drawn by `FeedList`. With `:refresh="feed.refresh"` on the page, pulling it down loads newer posts.
 *
 *     const feed = new FeedController({ sItemType: 'event', iItemId })
 */
export class FeedController extends ListController<Post> {
  /** The site has the advanced feed, which can be filtered, for example by hashtags. */
  isAdvFeed = false

  constructor(query: Query, settings: Partial<ListSettings<Post>> = {}) {
    super({
      apiService: 'feed/fetch',
      itemModel: Post,
      query,
      paging: byPostRange,
      noMoreText: 'No more activities',
      cache: false,
      ...settings,
    })
  }

  /** For pulling the feed down: loads newer posts, and updates those in view, for example with new likes. */
  override async refresh(): Promise<void> {
    await Promise.all([this.updateVisibleRows(), super.refresh()])
  }

  /** Reloads the whole list only if it's empty. Otherwise, new posts above could push those in view off the screen. */
  protected override async updateVisibleRows(): Promise<void> {
    if (!this.items.length) return super.updateVisibleRows()
    const ids = this.getVisibleRows?.().map(post => post.getId())
    if (!ids?.length) return
    const showChanges = await this.loadChanges(ids)
    showChanges?.()
  }

  /**
   * Loads what others have changed in these posts. Returns a function that shows it, because that may have to wait until the
   * member has stopped scrolling. Returns undefined after a failure.
   */
  async loadChanges(aFeedId: Id[]): Promise<(() => void) | undefined> {
    const reply = await this.send('feed/refresh', { aFeedId }, { quiet: true, kind: 'load' })
    if (!reply) return
    // The reply is up to date: if the member changes something while this loads, `send` repeats the request.
    const version = getDataVersion()
    return () => this.updatePosts(reply, version)
  }

  /**
   * Updates posts that others have changed or deleted. `states` has the new fields of each post, by its id. `version`
   * is what `getDataVersion` returned when the states were loaded. If the member has changed something since then, no
   * post is updated, because the states may lack that change.
   */
  updatePosts(states: Record<string, Fields | 'deleted'>, version: number): void {
    if (isOutdated(version)) return
    for (const post of [...this.items]) {
      const state = states[String(post.getId())]
      if (state === 'deleted') {
        // A post stays as long as it has an unsent comment, which would disappear while the member is writing it.
        if (useCommentDraft(post).isEmpty) this.remove(post.getId())
      } else if (state) {
        const isUnchanged = !!state.etag && state.etag === post.etag
        if (!isUnchanged) post.merge(state)
      }
    }
  }

  /** Returns the address of a post. It also names the item that the feed belongs to, such as a group. */
  getPostUrl(post: Post): string {
    const { sItemType, iItemId } = this.getBaseQuery()
    return sItemType && iItemId ? toAddress(post.getType(), post.getId(), sItemType, iItemId) : post.getUrl()
  }

  /** Shows the posts with a tapped hashtag. Does nothing if the site has only the basic feed. */
  filterHashTag(tag: string, post: Post): void {
    if (this.isAdvFeed || isSet(post.isAdvFeed)) this.showHashtag(tag)
  }

  protected showHashtag(tag: string): void {
    this.goToPage(toHashtagHref(tag))
  }
}
