import { watch } from 'vue'
import { itemOutdated } from '@/global/base/item/item-events'
import { changeFailed } from '@/global/request/changes'
import { renewRecords } from '@/global/request/records'
import { readList } from '@/global/request/values'
import { onDestroyed } from '@/global/visit/while-open'
import { Comment } from '@/module/comment/comment'
import { CommentThread } from '@/module/comment/comment-thread'
import type { Post } from './post'

/**
 * The latest comments of a post in the feed: those that the site sends with it, and new ones of the member. All
 * comments are on the post's own screen.
 *
 * `items` and the post's `aComments` are always the same list. So when the comments are closed and opened again, a new
 * comment is still there, and a deleted one isn't.
 */
export class LatestComments extends CommentThread {
  declare item: Post
  /** The new comment is in sight, so no message is needed. */
  protected override readonly postedText = false

  constructor(post: Post) {
    super(post)
    watch(() => this.item.aComments, this.syncWithPost, { immediate: true, flush: 'sync' })
    // If a comment can't be deleted, it may be gone already. To find out, the feed is loaded again.
    const reloadFeed = (failed: unknown) => {
      if (this.items.includes(failed as Comment)) itemOutdated.emit(this.item)
    }
    onDestroyed(changeFailed.add(reloadFeed))
  }

  /** Turns what the site has sent in `aComments` into records, and shows these. */
  private syncWithPost(): void {
    const { item } = this
    const hasRecords = Array.isArray(item.aComments) && item.aComments.every(row => row instanceof Comment)
    if (!hasRecords) {
      const comments = readList(item.aComments).map(row => Comment.from(row))
      item.aComments = renewRecords(this.items, comments, comment => comment.getId())
    }
    this.items = item.aComments as Comment[]
  }

  override remove(id: unknown, type?: string): boolean {
    // This sets `items` to a new list.
    const isRemoved = super.remove(id, type)
    this.item.aComments = this.items
    return isRemoved
  }
}
