import { Model } from '@/global/base/item/model'
import { readText, type Text } from '@/global/request/values'
import { plainText } from '@/global/text/markup'
import type { Message } from '@/global/ui/thread/message'
import { Thread } from '@/global/ui/thread/thread'

/** A message in a discussion. The site misspells its type. */
export class DiscussionMessage extends Model implements Message {
  override idAttribute = 'id'
  override sModelType = 'discusstion'

  declare isMine?: boolean
  declare body?: Text
  declare user_photo?: string
  declare user_title?: Text
  /** The time of the message as a text, such as "2 hours ago". */
  declare timestamp?: Text

  getBody(): string {
    return readText(this.body)
  }
  getTime(): string {
    return plainText(this.timestamp)
  }
  override getPosterTitle(): string {
    return readText(this.user_title)
  }
  override getPosterImageSrc(): string {
    return this.user_photo || ''
  }
}

/** Creates the discussion about a goal, a team or a member: `sType` is "goal", "goal_team" or "user". */
export function createDiscussionThread(about: { iId: string; sType: string }): Thread<DiscussionMessage> {
  return new Thread({
    itemModel: DiscussionMessage,
    ownFlag: 'canEdit',
    page: { api: 'goal/discussionUserFetch', data: { iLimit: 10, ...about, sAction: 'more' } },
    news: { api: 'goal/discussionGetNew', data: about },
    post: { api: 'goal/discussionAdd', data: about },
  })
}
