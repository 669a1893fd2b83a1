import { onScopeDispose, watch } from 'vue'
import { readList } from '@/global/base/item/values'
import { Comment } from '@/module/comment/comment'
import { CommentThread } from '@/module/comment/comment-thread'
import type { Post } from './post'

const readLatest = (post: Post): Comment[] => post.comments ?? readList(post.aComments).map(row => Comment.from(row))

/** The comments that came with a post, and those written under it since. The others are on the post's own screen. */
export class LatestComments extends CommentThread {
  declare item: Post
  protected override readonly postedText = false

  constructor(post: Post) {
    super(post)
    this.items = readLatest(post)
    onScopeDispose(() => void (post.comments = this.items), true)
    // The site has sent the post again.
    watch(
      () => post.aComments,
      () => {
        post.comments = undefined
        this.items = readLatest(post)
      },
    )
  }

  override remove(id: unknown, type?: string): boolean {
    const isRemoved = super.remove(id, type)
    if (this.closed) this.item.comments = this.items
    return isRemoved
  }
}
