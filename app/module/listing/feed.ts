import { toAddress } from '@/global/navigation/address'
import type { FeedTables } from '@/module/activity/feed-tables'
import { listingBoard } from '@/module/topic/boards'
import { getBoardTables } from '@/module/topic/feed-tables'

const topics = getBoardTables(listingBoard, ['vtlistings'], {
  topic: '%1$s posted a %2$s in the listing %3$s',
  reply: '%1$s replied to a %2$s in the listing %3$s',
})

export default {
  headlines: [
    { types: ['vtlistings_listing_create'], says: ['%s added a new listing', 'poster'] },
    { types: ['vtlistings_review_create'], says: ['%s added a review to the listing', 'poster'] },
    {
      types: ['vtlistings_photo_upload'],
      says: ['%s added 1 photo', 'poster'],
      several: ['%s added %s photos', 'poster', 'count'],
    },
    { types: ['vtlistings_video_create'], says: ['%s added a video', 'poster'] },
    ...topics.headlines,
  ],
  cards: [
    {
      types: ['vtlistings_listing'],
      url: ({ sModelType, iListingId }) => toAddress(sModelType, iListingId),
      picture: 'sFullPhotoUrl',
    },
    ...topics.cards,
  ],
} satisfies FeedTables
