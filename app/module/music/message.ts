import { musicalNotesOutline } from 'ionicons/icons'
import type { Card } from '@/module/activity/feed-tables'

/** How a song is drawn that is attached to a private message. Such songs have no page that a tap could open. */
export default [{ types: ['music_playlist_song'], icon: musicalNotesOutline }] satisfies Card[]
