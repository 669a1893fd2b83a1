import { isSet } from '@/global/request/values'
import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { Post } from '@/module/activity/post/post'
import type { FeedTables, Headline } from '@/module/activity/feed-tables'
import { type TopicBoard, toBoardAddress } from './board'

/**
 * The feed's headlines and cards for a board's topics and posts. The package of the board's parent, for example `group`,
 * adds them to its own headlines and cards. The types that the site sends begin with one of the `names`, for example
 * "group" or "advgroup". In the texts, %1$s is the poster, %2$s the topic, and %3$s the parent.
 */
export function getBoardTables(
  board: TopicBoard,
  names: string[],
  texts: { topic: English; reply: English },
): Required<FeedTables> {
  const getFeedTypes = (end: string) => names.map(name => name + end)
  /** `idField` is the field with the topic's id in the post's attachment. */
  const getTopicHeadline = (text: English, idField: string): Omit<Headline, 'types'> => ({
    says: [text, 'poster', 'item', 'object'],
    item: {
      title: 'topic',
      url: (post: Post) => {
        const [attachment] = post.getAttachments()
        const iTopicId = [post.getParam().child_id, attachment?.[idField]].find(isSet)
        // Without an id, the headline links to the post's own item.
        return iTopicId && toBoardAddress(board, 'topic', { iTopicId })
      },
    },
  })
  return {
    headlines: [
      { types: getFeedTypes('_topic_create'), ...getTopicHeadline(texts.topic, 'iId') },
      { types: getFeedTypes('_topic_reply'), ...getTopicHeadline(texts.reply, 'iTopicId') },
    ],
    cards: [
      { types: getFeedTypes('_topic'), url: ({ sModelType, iId }) => toAddress(sModelType, iId) },
      { types: getFeedTypes('_post'), isUntitled: true },
    ],
  }
}
