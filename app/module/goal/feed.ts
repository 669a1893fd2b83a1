import { checkmarkCircle, flag } from 'ionicons/icons'
import type { FeedTables } from '@/module/activity/feed-tables'

export default {
  headlines: [
    { types: ['goal_create_share'], says: ['%s started a new goal', 'poster'], content: { icon: flag } },
    {
      types: ['goal_milestone_complete_share'],
      says: ['%s completed a milestone', 'poster'],
      content: { icon: checkmarkCircle },
    },
  ],
} satisfies FeedTables
