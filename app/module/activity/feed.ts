import type { FeedTables } from './feed-tables'
import SharedPost from './post/shared-post.vue'

export default {
  cards: [{ types: ['activity_action'], component: SharedPost }],
} satisfies FeedTables
