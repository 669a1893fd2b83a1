import type { FeedTables } from '@/module/activity/feed-tables'
import SongAttachment from './song-attachment.vue'

export default {
  headlines: [
    { types: ['music_playlist_new', 'songloft_album_new'], says: ['%s created a new playlist %s', 'poster', 'item'] },
  ],
  cards: [{ types: ['music_playlist', 'songloft_album'], component: SongAttachment }],
} satisfies FeedTables
