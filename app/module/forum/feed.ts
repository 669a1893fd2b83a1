import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { FeedTables, Headline } from '@/module/activity/feed-tables'

/** The site has two forum modules, which have different names for the same things. */
const both = (type: string) => [`forum_${type}`, `vtforum_${type}`]

const tell = (text: English): Omit<Headline, 'types'> => ({
  says: [text, 'poster', 'item', 'parent'],
  item: { title: 'topic' },
})

export default {
  headlines: [
    { types: both('topic_create'), ...tell('%1$s posted a %2$s in the forum %3$s') },
    { types: both('topic_reply'), ...tell('%1$s replied to a %2$s in the forum %3$s') },
    { types: ['vtforum_post_thank'], ...tell('%1$s gave thanks for a post in the %2$s in the forum %3$s') },
  ],
  // Those of business pages look the same.
  cards: [
    { types: [...both('post'), 'vtbusinesspages_post'], isUntitled: true },
    {
      types: [...both('topic'), 'vtbusinesspages_topic'],
      url: ({ sModelType, iTopicId }) => toAddress(sModelType, iTopicId),
    },
  ],
} satisfies FeedTables
