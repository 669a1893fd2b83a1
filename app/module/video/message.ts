import { toAddress } from '@/global/navigation/address'
import type { Card } from '@/module/activity/feed-tables'

/** How a video that goes along with a message is drawn. */
export default [
  { types: ['video', 'vtvideo'], url: ({ iId }) => toAddress('video', iId), picture: 'sUrl', isVideo: true },
] satisfies Card[]
