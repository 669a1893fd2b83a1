import { toAddress } from '@/global/navigation/address'
import type { FeedTables } from '@/module/activity/feed-tables'

export default {
  headlines: [
    {
      types: ['comment_poll'],
      says: ["%1$s commented on %2$s's %3$s", 'poster', 'owner', 'item'],
      item: { title: 'poll' },
    },
    { types: ['poll_new'], says: ['%s created a new poll', 'poster'] },
  ],
  cards: [{ types: ['poll'], url: ({ sModelType, iPollId }) => toAddress(sModelType, iPollId) }],
} satisfies FeedTables
