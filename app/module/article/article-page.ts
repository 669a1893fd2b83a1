import { nextTick, watch } from 'vue'
import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { ItemLoader } from '@/global/base/load/item-loader'
import { toAddress } from '@/global/navigation/address'
import { CommentThread } from '@/module/comment/comment-thread'
import { redirectOnRefusal } from './posts/refusal-redirect'
import { toggleSaved } from './posts/toggle-saved'
import { Article } from './article'

export class ArticlePage extends ItemController<Article> {
  readonly loader: ItemLoader
  readonly thread: CommentThread
  isCommentBoxOpen: boolean

  constructor(
    iInsightId: string,
    private readonly scrollToEnd: () => void,
  ) {
    super(Article.from({ id: iInsightId }))
    this.thread = new CommentThread(this.item)
    // Shows a comment that was begun before the member left.
    this.isCommentBoxOpen = !this.thread.useDraft().isEmpty
    this.loader = new ItemLoader(this.item, 'goal/insightItem', {
      idName: 'iInsightId',
      // Without such an article, it may be the id of a quote, which then opens instead.
      ...redirectOnRefusal(toAddress('goal', 'clipboard', iInsightId)),
    })
    // Loads the first comments early, so that they are there when the member has read to the end.
    watch(() => this.loader.isReady, this.thread.loadMore, { once: true })
  }

  override getActions(): ItemAction[] {
    const canSave = this.item.canSave()
    return [
      { text: 'Save Article', run: this.toggleSaved, show: canSave && !this.item.isSaved() },
      { text: 'Remove', run: this.toggleSaved, show: canSave && this.item.isSaved() },
      { text: 'Comment', run: this.onItemComment },
      { text: 'Share', run: this.shareOnSocial },
    ]
  }

  toggleSaved(): Promise<boolean> {
    return toggleSaved(this, this.item)
  }

  /** Opens the comment box at the end of the page, and puts the focus there. */
  override async onItemComment(): Promise<void> {
    this.isCommentBoxOpen = true
    await nextTick()
    this.scrollToEnd()
    super.onItemComment()
  }
}
