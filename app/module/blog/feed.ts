import { toAddress } from '@/global/navigation/address'
import type { FeedTables } from '@/module/activity/feed-tables'

export default {
  headlines: [
    { types: ['blog_new', 'vtblog_new'], says: ['%s wrote a new blog entry', 'poster'] },
    {
      types: ['comment_blog', 'comment_vtblog'],
      says: ["%1$s commented on %2$s's %3$s", 'poster', 'owner', 'item'],
      item: { title: 'blog entry' },
    },
  ],
  cards: [{ types: ['blog', 'vtblog'], url: ({ iEntryId }) => toAddress('blog', iEntryId) }],
} satisfies FeedTables
