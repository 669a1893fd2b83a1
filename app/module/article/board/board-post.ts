import type { Count, Text } from '@/global/request/values'
import { ChannelPost } from '../posts/channel-post'

/** A post on a board: a picture with its texts. */
export class BoardPost extends ChannelPost {
  declare description?: Text
  declare caption?: Text
  declare body?: Text
  declare view_count?: Count
  declare like_count?: Count
  declare comment_count?: Count
}
