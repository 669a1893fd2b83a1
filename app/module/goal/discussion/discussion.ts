import { chatboxOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import { Model } from '@/global/base/item/model'
import { singlePage } from '@/global/base/list/paging'
import { type Flag, readText, type Text } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'

/** A discussion in which the member takes part, as a row with its last message. */
export class Discussion extends Model {
  override idAttribute = 'id'
  override sModelType = 'discussion'

  /** What the discussion is about: "goal", "goal_team" or "user". */
  declare type?: Text
  declare title?: Text
  declare url?: string
  declare is_seen?: Flag
  declare last_cmt?: Text
  /** The time of the last message as a text, such as "2 hours ago". */
  declare timestamp?: Text

  /** A goal, a team and a member may have the same id. */
  override cacheKey(): string {
    return super.cacheKey() + readText(this.type)
  }
  override getTitle(): string {
    return readText(this.title)
  }
  override getImageSrc(): string {
    return this.url || ''
  }
  override getUrl(): string {
    return toAddress('discussion', 'user', this.getId(), this.type)
  }
}

export const createDiscussionList = (type: string) =>
  new ListController({
    itemModel: Discussion,
    apiService: 'goal/discussionRecent',
    query: { type },
    paging: singlePage,
    // Not cached: reading a discussion marks its row as read, which a cached reply wouldn't show.
    cache: false,
    emptyText: 'There is no discussion to show!',
    icon: chatboxOutline,
  })
