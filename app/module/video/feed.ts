import { toAddress } from '@/global/navigation/address'
import type { FeedTables } from '@/module/activity/feed-tables'

export default {
  headlines: [
    {
      types: ['comment_video', 'comment_vtvideo', 'vtvideo_comment_video'],
      says: ["%1$s commented on %2$s's %3$s", 'poster', 'owner', 'item'],
      item: { title: 'video' },
    },
    { types: ['video_new', 'vtvideo_new'], says: ['%s posted a new video', 'poster'] },
    {
      types: ['video_add_favorite', 'vtvideo_add_favorite'],
      says: ['%s added video %s to his/her favourite playlist', 'poster', 'item'],
    },
    { types: ['video_playlist_new', 'vtvideo_playlist_new'], says: ['%s posted a new video playlist', 'poster'] },
  ],
  cards: [
    {
      types: ['video', 'vtvideo'],
      url: ({ iVideoId }) => toAddress('video', iVideoId),
      picture: 'sFullPhotoUrl',
      isVideo: true,
      note: 'sOriginalHostName',
    },
  ],
} satisfies FeedTables
