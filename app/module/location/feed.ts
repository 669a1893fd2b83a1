import type { FeedTables } from '@/module/activity/feed-tables'
import MapCard from './map-card.vue'

export default {
  cards: [{ types: ['vozezezo_map', 'vtfeed_map'], component: MapCard }],
} satisfies FeedTables
