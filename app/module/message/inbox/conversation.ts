import { mailOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import { Model } from '@/global/base/item/model'
import { type Flag, type Id, isSet, readList, readText, type Text } from '@/global/request/values'
import { $viewer } from '@/global/session/viewer'
import { User } from '@/module/user/user'

export class Conversation extends Model {
  override idAttribute = 'iConversationId'
  override sModelType = 'message'

  declare iConversationId?: Id
  declare sBody?: Text
  declare sOwnerFullName?: Text
  declare bIsRead?: Flag
  declare bCanReply?: Flag
  declare aRecipients?: object[] | false | null

  /** Returns markup. */
  getBody(): string {
    return readText(this.sBody)
  }
  override getPosterId(): Id {
    return this.iOwnerId
  }
  override getPosterTitle(): string {
    return readText(this.sOwnerFullName)
  }
  override getPosterImageSrc(): string {
    return this.sOwnerImage || ''
  }
  isRead(): boolean {
    return isSet(this.bIsRead)
  }
  canReply(): boolean {
    return isSet(this.bCanReply)
  }

  /** Returns the members who take part in the conversation, except the signed-in one. */
  getRecipients(): User[] {
    return readList<{ iUserId?: Id }>(this.aRecipients)
      .filter(({ iUserId }) => !$viewer.is(iUserId))
      .map(member => User.from(member))
  }
}

export type Box = 'inbox' | 'sent'

export const createConversationList = (filter: Box): ListController<Conversation> =>
  new ListController({
    apiService: 'message/fetch',
    itemModel: Conversation,
    query: { iAmountOfMessage: 10, filter },
    noMoreText: 'No more messages',
    emptyText: 'No messages found.',
    icon: mailOutline,
    // A new message may have arrived a moment ago.
    cache: false,
  })
