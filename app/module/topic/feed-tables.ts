import { isSet } from '@/global/request/values'
import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { Post } from '@/module/activity/post/post'
import type { FeedTables, Headline } from '@/module/activity/feed-tables'
import { type TopicBoard, toBoardAddress } from './board'

/**
 * What the feed says and shows of a board's topics and posts, for the package's own tables. `names` are those that the
 * site has for what they belong to, and the texts name who wrote, the topic, and where.
 */
export function getBoardTables(
  board: TopicBoard,
  names: string[],
  texts: { topic: English; reply: English },
): Required<FeedTables> {
  const types = (end: string) => names.map(name => name + end)
  /** `field` has the topic's id in what comes with the post. */
  const tell = (text: English, field: string): Omit<Headline, 'types'> => ({
    says: [text, 'poster', 'item', 'object'],
    item: {
      title: 'topic',
      url: (post: Post) => {
        const iTopicId = [post.getParam().child_id, post.getAttachments()[0]?.[field]].find(isSet)
        return iTopicId && toBoardAddress(board, 'topic', { iTopicId })
      },
    },
  })
  return {
    headlines: [
      { types: types('_topic_create'), ...tell(texts.topic, 'iId') },
      { types: types('_topic_reply'), ...tell(texts.reply, 'iTopicId') },
    ],
    cards: [
      { types: types('_topic'), url: ({ sModelType, iId }) => toAddress(sModelType, iId) },
      { types: types('_post'), isUntitled: true },
    ],
  }
}
