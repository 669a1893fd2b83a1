import { watch } from 'vue'
import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { ItemLoader } from '@/global/base/load/item-loader'
import { ListController } from '@/global/base/list/list-controller'
import { type TopicBoard, toBoardAddress } from './board'
import { TopicPost } from './post/topic-post'
import { TopicPostActions } from './post/topic-post-actions'
import { Topic } from './topic'

export class TopicPage extends ItemController<Topic> {
  readonly loader: ItemLoader<Topic>
  readonly posts: ListController<TopicPost>
  private readonly board: TopicBoard
  /** The member has deleted a post here, so the page closes if no post is left. Without this, an empty topic stays open. */
  private hasDeletedPost = false

  constructor(board: TopicBoard, iTopicId: string) {
    const { apiPrefix, typePrefix } = board
    const loader = new ItemLoader(
      Topic.from({ iTopicId, sModelType: `${typePrefix}_topic` }),
      `${apiPrefix}/topic_info`,
    )
    super(loader.item)
    this.board = board
    this.loader = loader
    this.posts = new ListController({
      apiService: `${apiPrefix}/view_topic`,
      itemModel: TopicPost,
      getItemExtraData: () => ({ sModelType: `${typePrefix}_post`, iTopicId }),
      query: { iTopicId, iAmountOfPost: 10 },
    })
    watch(
      () => this.hasDeletedPost && this.posts.noItems,
      isEmpty => {
        if (isEmpty) this.goBack()
      },
    )
  }

  override getActions(): ItemAction[] {
    const { item, board } = this
    const isWatching = item.isWatching()
    return [
      {
        text: isWatching ? 'Stop Watching' : 'Watch Topic',
        api: `${board.apiPrefix}/topic_watch`,
        data: { iWatch: isWatching ? 0 : 1 },
        onSuccess: () => void (item.bIsWatching = !isWatching),
      },
      { text: 'Reply', address: toBoardAddress(board, 'reply', item), show: item.canPost() },
      this.deletion({
        text: 'Delete',
        api: `${board.apiPrefix}/topic_delete`,
        replyNeeds: 'nothing',
        ask: 'Are you sure you want to delete this topic?',
        show: item.canDelete(),
      }),
    ]
  }

  openPostMenu(post: TopicPost): Promise<void> {
    return new TopicPostActions(post, this.board, () => this.removeDeletedPost(post)).onItemSetting()
  }

  /** Removes a deleted post from the list. If the topic has no other posts, the page closes. */
  removeDeletedPost(post: TopicPost): void {
    this.posts.remove(post.getId())
    this.hasDeletedPost = true
    // The topic may have more posts that haven't loaded yet.
    if (!this.posts.items.length) void this.posts.loadMore()
  }
}
