import { Model, type Person } from '@/global/base/item/model'
import {
  type Count,
  type Flag,
  firstText,
  type Id,
  isSet,
  readInteger,
  readText,
  type Text,
} from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'
import { plainText } from '@/global/text/markup'

export class Topic extends Model {
  override idAttribute = 'iTopicId'

  declare iTopicId?: Id
  declare sTopicTitle?: Text
  declare iReplyCount?: Count
  declare iViewCount?: Count
  declare bIsSticky?: Flag
  /** Another name for `bIsSticky`, which some boards use. */
  declare bSticky?: Flag
  declare bIsWatching?: Flag
  declare bCanPost?: Flag
  declare sLastPostedDate?: Text
  // Who wrote the latest post. The fields for that differ from board to board.
  declare aLastPoster?: Person | false | null
  declare iLastUserId?: Id
  declare sLastUserName?: Text

  override getTitle(): string {
    return firstText(this.sTitle, this.sTopicTitle)
  }
  getTotalReply(): number {
    return readInteger(this.iReplyCount)
  }
  getTotalView(): number {
    return readInteger(this.iViewCount)
  }
  /** Who wrote the latest post. Undefined if the site sends no name. */
  getLastPoster(): { name: string; url?: string } | undefined {
    const { id, title } = this.aLastPoster || {}
    const name = plainText(firstText(title, this.sLastUserName))
    const member = id || this.iLastUserId
    return name ? { name, url: member ? toAddress('user', member) : undefined } : undefined
  }
  /** The date, as a text that the site has formatted. */
  getLastPostedDate(): string {
    return readText(this.sLastPostedDate)
  }
  isSticky(): boolean {
    return isSet(this.bIsSticky) || isSet(this.bSticky)
  }
  isWatching(): boolean {
    return isSet(this.bIsWatching)
  }
  canPost(): boolean {
    return isSet(this.bCanPost)
  }
}
