import { toAddress } from '@/global/navigation/address'
import type { Card } from '@/module/activity/feed-tables'

/** How a video is drawn that is attached to a private message. */
export default [
  { types: ['video', 'vtvideo'], url: ({ iId }) => toAddress('video', iId), picture: 'sUrl', isVideo: true },
] satisfies Card[]
