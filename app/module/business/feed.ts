import type { English } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { Fields } from '@/module/activity/post/post'
import type { FeedTables, Headline } from '@/module/activity/feed-tables'
import { businessBoard } from '@/module/topic/boards'
import { getBoardTables } from '@/module/topic/feed-tables'

/** Headlines of posts that tell what somebody has added to a business page. */
const additions: Record<string, English> = {
  video_create: '%s posted a new video',
  music_create: '%s created a new music playlist',
  songloft_create: '%s created a new songloft album',
  event_create: '%s created a new event',
  blog_create: '%s wrote a new blog entry',
  classified_create: '%s posted a new classified listing',
  deal_create: '%s created a new deal',
  contest_create: '%s posted a new contest',
  listing_create: '%s posted a new listing',
  job_import: '%s added a new job',
  poll_create: '%s posted a new poll',
  folder_create: '%s posted a new folder',
  page_create: '%s has created a new wiki page',
}

/** Only their headlines are used: the package `forum` has cards for these posts. */
const topics = getBoardTables(businessBoard, ['vtbusinesspages'], {
  topic: '%1$s posted a new topic',
  reply: '%1$s replied to the %2$s',
})

const getBusinessUrl = ({ iBusinessId }: Fields) => toAddress('vtbusinesspages_business', iBusinessId)

export default {
  headlines: [
    { types: ['vtbusinesspages_business_create'], says: ['%1$s created the business %2$s', 'poster', 'item'] },
    { types: ['vtbusinesspages_join'], says: ['%1$s joined the business %2$s', 'poster', 'item'] },
    { types: ['vtbusinesspages_review_create'], says: ['%1$s added a review for the business %2$s', 'poster', 'item'] },
    {
      types: ['vtbusinesspages_photo_upload'],
      says: ['%s added 1 photo', 'poster'],
      several: ['%1$s added %2$s photos', 'poster', 'count'],
    },
    ...Object.entries(additions).map(([type, text]): Headline => ({
      types: [`vtbusinesspages_${type}`],
      says: [text, 'poster'],
    })),
    ...topics.headlines,
  ],
  cards: [
    { types: ['vtbusinesspages_business'], url: getBusinessUrl, picture: 'sFullPhotoUrl' },
    // Some reviews come with the type "vtbusinesspages", which is the name of the site's whole module.
    { types: ['vtbusinesspages_review', 'vtbusinesspages'], url: getBusinessUrl },
  ],
} satisfies FeedTables
