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
 */
export class LatestComments extends CommentThread {
  declare item: Post
  protected override readonly postedText = false

  constructor(post: Post) {
    super(post)
    watch(() => this.item.aComments, this.showLatest, { immediate: true, flush: 'sync' })
    // If a comment can't be deleted, it may be gone already. To find out, the feed is loaded again.
    const reloadFeed = (record: unknown) => {
      if (this.items.includes(record as Comment)) itemOutdated.emit(this.item)
    }
    onDestroyed(changeFailed.add(reloadFeed))
  }

  /**
   * Shows the comments that the site has sent with the post. Their records take the place of these in `aComments`, so
   * that they are still the same ones when the comments are opened again.
   */
  private showLatest(): void {
    const { item } = this
    const hasRecords = Array.isArray(item.aComments) && item.aComments.every(row => row instanceof Comment)
    if (!hasRecords) {
      const comments = readList(item.aComments).map(row => Comment.from(row))
      item.aComments = renewRecords(this.items, comments, comment => comment.getId())
    }
    this.items = item.aComments as Comment[]
  }

  override remove(id: unknown, type?: string): boolean {
    const isRemoved = super.remove(id, type)
    // `items` is now a new list, while a new comment is added to the one that the post has.
    this.item.aComments = this.items
    return isRemoved
  }
}
