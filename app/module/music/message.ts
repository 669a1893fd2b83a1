import { musicalNotesOutline } from 'ionicons/icons'
import type { Card } from '@/module/activity/feed-tables'

/** How a song that goes along with a message is drawn. It has no page to open. */
export default [{ types: ['music_playlist_song'], icon: musicalNotesOutline }] satisfies Card[]
