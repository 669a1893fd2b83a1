import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { FeedTables, Headline } from '@/module/activity/feed-tables'

/** The two types that a kind of post has, because the site has two forum modules. */
const getBothTypes = (type: string) => [`forum_${type}`, `vtforum_${type}`]

const getHeadline = (text: English): Omit<Headline, 'types'> => ({
  says: [text, 'poster', 'item', 'parent'],
  item: { title: 'topic' },
})

export default {
  headlines: [
    { types: getBothTypes('topic_create'), ...getHeadline('%1$s posted a %2$s in the forum %3$s') },
    { types: getBothTypes('topic_reply'), ...getHeadline('%1$s replied to a %2$s in the forum %3$s') },
    { types: ['vtforum_post_thank'], ...getHeadline('%1$s gave thanks for a post in the %2$s in the forum %3$s') },
  ],
  // Business pages have no such cards of their own, so these also draw their topics and posts.
  cards: [
    { types: [...getBothTypes('post'), 'vtbusinesspages_post'], isUntitled: true },
    {
      types: [...getBothTypes('topic'), 'vtbusinesspages_topic'],
      url: ({ sModelType, iTopicId }) => toAddress(sModelType, iTopicId),
    },
  ],
} satisfies FeedTables
