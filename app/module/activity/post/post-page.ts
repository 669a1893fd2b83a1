import { ItemLoader } from '@/global/base/load/item-loader'
import { isSet } from '@/global/request/values'
import { toHashtagHref } from '@/global/navigation/address'
import { CommentThread } from '@/module/comment/comment-thread'
import { Post } from './post'
import { PostActions } from './post-actions'

export class PostPage extends PostActions {
  readonly loader: ItemLoader
  readonly thread: CommentThread

  /** `itemType` and `itemId` say on whose wall the post is. */
  constructor(id: string, itemType?: string, itemId?: string) {
    const post = Post.from({ iActionId: id })
    super(post)
    this.thread = new CommentThread(post)
    const data = itemType && itemId ? { sItemType: itemType, iItemId: itemId } : {}
    this.loader = new ItemLoader(post, 'feed/view', { data, cache: false })
  }

  filterHashTag(tag: string): void {
    if (isSet(this.item.isAdvFeed)) this.goToPage(toHashtagHref(tag))
  }
}
