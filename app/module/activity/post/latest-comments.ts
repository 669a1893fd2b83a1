import { onScopeDispose } from 'vue'
import { readList } from '@/global/base/values'
import { Comment } from '@/module/comment/comment'
import { CommentThread } from '@/module/comment/comment-thread'
import type { Post } from '../model/post'

/** The comments that came with a post, and those written under it since. The others are on the post's own screen. */
export class LatestComments extends CommentThread {
  declare item: Post
  protected override readonly postedText = false

  constructor(post: Post) {
    super(post)
    this.items = post.comments ?? readList(post.aComments).map(row => Comment.from(row))
    onScopeDispose(() => void (post.comments = this.items), true)
  }
}
