import { toAddress } from '@/global/navigation/address'
import type { Card } from '@/module/activity/feed-tables'

/** How a photo is drawn that is attached to a private message. */
export default [
  { types: ['album_photo', 'advalbum_photo'], url: ({ iId }) => toAddress('album_photo', iId), picture: 'sUrl' },
] satisfies Card[]
