import type { Count, Flag, Text } from '@/global/request/values'
import { Model } from '@/global/base/item/model'

/** An article or a photo in the list of what a member has posted. */
export class MemberPost extends Model {
  override idAttribute = 'id'
  override sModelType = 'channel_post'

  declare channel_id?: Count
  declare channel_title?: Text
  declare photo_url?: string
  declare title?: Text
  declare is_photo?: Flag
  declare view_count?: Count
  declare is_owner?: Flag
}
