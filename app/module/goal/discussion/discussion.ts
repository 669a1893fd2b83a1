import { chatboxOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import { Model } from '@/global/base/item/model'
import { singlePage } from '@/global/base/list/paging'
import { type Flag, readText, type Text } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'

/** A thread that the member takes part in, with what was said last. */
export class Discussion extends Model {
  override idAttribute = 'id'
  override sModelType = 'discussion'

  /** What it is about: "goal", "goal_team" or "user". */
  declare type?: Text
  declare title?: Text
  declare url?: string
  declare is_seen?: Flag
  declare last_cmt?: Text
  /** As the site writes it. */
  declare timestamp?: Text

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

export const listDiscussions = (type: string) =>
  new ListController({
    itemModel: Discussion,
    apiService: 'goal/discussionRecent',
    query: { type },
    paging: singlePage,
    // Reading a thread changes its row, which a kept reply wouldn't show.
    cache: false,
    empty: 'There is no discussion to show!',
    icon: chatboxOutline,
  })
