import { type ItemAction, ItemController } from '@/global/base/ItemController'
import { type Board, toBoardAddress } from '../board'
import type { Post } from './post'

/** What can be done with a post. */
export class PostItemCtrl extends ItemController<Post> {
  private readonly board: Board
  private readonly onDeleted: () => unknown

  constructor(item: Post, board: Board, onDeleted: () => unknown) {
    super(item)
    this.board = board
    this.onDeleted = onDeleted
  }

  getActions(): ItemAction[] {
    const { item, board } = this
    const open = (screen: 'quote' | 'editPost') => () => this.goToPage(toBoardAddress(board, screen, item))
    return [
      { text: 'Quote post', run: open('quote') },
      { text: 'Report this post', run: this.onItemReport, show: !item.isOwner() },
      { text: 'Edit post', run: open('editPost'), show: item.canEdit() },
      {
        text: 'Delete post',
        api: `${board.prefix}/${board.requests.deletePost}`,
        ask: 'Are you sure you want to delete this post?',
        next: this.onDeleted,
        show: item.canDelete(),
        destructive: true,
      },
    ]
  }

  onItemSetting(): Promise<void> {
    return this.openMenu(this.getActions())
  }
}
