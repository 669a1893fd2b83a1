import { toAddress } from '@/global/navigation/address'
import type { FeedTables } from '@/module/activity/feed-tables'

export default {
  headlines: [
    { types: ['classified_new'], says: ['%s posted a new classified listing', 'poster'] },
    {
      types: ['comment_classified'],
      says: ["%1$s commented on %2$s's %3$s", 'poster', 'owner', 'item'],
      item: { title: 'classified listing' },
    },
  ],
  cards: [
    {
      types: ['classified'],
      url: ({ iListingId }) => toAddress('classified', iListingId),
      picture: 'sFullPhotoUrl',
    },
  ],
} satisfies FeedTables
