import type { FeedTables } from '@/module/activity/feed-tables'
import NewsAttachment from './news-attachment.vue'

export default {
  headlines: [
    {
      types: ['comment_pressdeck_content'],
      says: ['%s commented on %s', 'poster', 'item'],
      item: { title: 'news' },
    },
  ],
  cards: [{ types: ['pressdeck_content'], component: NewsAttachment }],
} satisfies FeedTables
