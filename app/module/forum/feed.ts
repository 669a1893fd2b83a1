import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { FeedTables, Headline } from '@/module/activity/feed-tables'

/** The site has two forum modules, so a kind of post can have two types. */
const withBothPrefixes = (type: string) => [`forum_${type}`, `vtforum_${type}`]

const getTopicHeadline = (text: English): Omit<Headline, 'types'> => ({
  says: [text, 'poster', 'item', 'parent'],
  item: { title: 'topic' },
})

export default {
  headlines: [
    { types: withBothPrefixes('topic_create'), ...getTopicHeadline('%1$s posted a %2$s in the forum %3$s') },
    { types: withBothPrefixes('topic_reply'), ...getTopicHeadline('%1$s replied to a %2$s in the forum %3$s') },
    { types: ['vtforum_post_thank'], ...getTopicHeadline('%1$s gave thanks for a post in the %2$s in the forum %3$s') },
  ],
  // These cards also draw the topics and posts of business pages, whose own package declares no cards for them.
  cards: [
    { types: [...withBothPrefixes('post'), 'vtbusinesspages_post'], isUntitled: true },
    {
      types: [...withBothPrefixes('topic'), 'vtbusinesspages_topic'],
      url: ({ sModelType, iTopicId }) => toAddress(sModelType, iTopicId),
    },
  ],
} satisfies FeedTables
