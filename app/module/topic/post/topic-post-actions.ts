import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { SITE_MESSAGE } from '@/global/request/send'
import { type TopicBoard, toBoardAddress } from '../board'
import type { TopicPost } from './topic-post'

/** The actions in the menu of a post in a topic. */
export class TopicPostActions extends ItemController<TopicPost> {
  constructor(
    item: TopicPost,
    private readonly board: TopicBoard,
    leave: () => unknown,
  ) {
    super(item, leave)
  }

  override getActions(): ItemAction[] {
    const { item, board } = this
    return [
      { text: 'Quote post', address: toBoardAddress(board, 'quote', item) },
      { text: 'Report this post', run: this.onItemReport, show: !item.isOwner() },
      { text: 'Edit post', address: toBoardAddress(board, 'editPost', item), show: item.canEdit() },
      this.deletion({
        text: 'Delete post',
        api: `${board.apiPrefix}/${board.requests.deletePost}`,
        ask: 'Are you sure you want to delete this post?',
        toast: SITE_MESSAGE,
        show: item.canDelete(),
      }),
    ]
  }
}
