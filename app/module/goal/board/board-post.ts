import { Model } from '@/global/base/Model'
import type { Text } from '@/global/base/values'

/** A picture on the member's vision board. */
export class BoardPost extends Model {
  override idAttribute = 'id'
  override sModelType = 'channel_post'

  declare photo?: string
  declare title?: Text
  declare description?: Text
}
