import type { FeedTables } from '@/module/activity/feed-tables'

export default {
  headlines: [
    { types: ['friends'], says: ['%s is now friends with %s', 'poster', 'object'], content: 'hidden' },
    { types: ['friends_follow'], says: ['%s is now following %s', 'poster', 'object'], content: 'hidden' },
  ],
} satisfies FeedTables
