import { type ItemAction, ItemActions } from '@/global/base/item/item-actions'
import { type TopicBoard, toBoardAddress } from '../board'
import type { TopicPost } from './topic-post'

/** What can be done with a post. */
export class TopicPostActions extends ItemActions<TopicPost> {
  private readonly board: TopicBoard
  private readonly onDeleted: () => unknown

  constructor(item: TopicPost, board: TopicBoard, onDeleted: () => unknown) {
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
