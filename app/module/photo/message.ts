import { toAddress } from '@/global/navigation/address'
import type { Card } from '@/module/activity/feed-tables'

/** How a photo that goes along with a message is drawn. */
export default [
  { types: ['album_photo', 'advalbum_photo'], url: ({ iId }) => toAddress('album_photo', iId), picture: 'sUrl' },
] satisfies Card[]
