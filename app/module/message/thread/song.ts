import { musicalNotesOutline } from 'ionicons/icons'
import { toAddress } from '@/global/navigation/address'
import { findScreen } from '@/global/navigation/navigation'
import type { Card } from '@/module/activity/model/tables'

/** A song is drawn here as long as no package plays it. */
export default [
  {
    types: ['music_playlist_song'],
    url: ({ iId }) => findScreen(toAddress('music', iId)),
    icon: musicalNotesOutline,
  },
] satisfies Card[]
