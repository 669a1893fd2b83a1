import type { FeedTables } from '@/module/activity/feed-tables'
import EventAttachment from './event-attachment.vue'

/** The two types that a kind of post has, because the site has two event modules. */
const withBothPrefixes = (type: string) => [`event${type}`, `vtevent${type}`]

export default {
  headlines: [
    { types: withBothPrefixes('_create'), says: ['%s created a new event', 'poster'] },
    { types: withBothPrefixes('_join'), says: ['%s joined the event %s', 'poster', 'item'] },
    { types: withBothPrefixes('_topic_create'), says: ['%s added new topic in the event %s', 'poster', 'item'] },
    { types: withBothPrefixes('_topic_reply'), says: ['%s replied to a topic in the event %s', 'poster', 'item'] },
    { types: withBothPrefixes('_video_create'), says: ['%s added a new video in the event %s', 'poster', 'item'] },
    {
      types: withBothPrefixes('_photo_upload'),
      says: ['%s added 1 photo in the event %s', 'poster', 'item'],
      several: ['%1$s added %2$s photos in the event %3$s', 'poster', 'count', 'item'],
    },
  ],
  cards: [{ types: withBothPrefixes(''), component: EventAttachment }],
} satisfies FeedTables
