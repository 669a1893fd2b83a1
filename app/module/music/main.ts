import { musicalNotesOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'

const home = {
  component: () => import('./playlist/playlists.vue'),
  page: 'music',
  history: { title: 'Music', isRoot: true },
} satisfies Partial<Screen>

const detail = { component: () => import('./playlist/playlist-page.vue') } satisfies Partial<Screen>

export default definePackage({
  name: 'music',
  feed: () => import('./feed'),
  message: () => import('./message'),
  menu: [{ label: 'Music', icon: musicalNotesOutline, address: '#/app/music_playlists' }],
  screens: [
    { path: '/music_playlists', ...home },
    { path: '/music_playlists/my', props: { isMine: true }, ...home },
    { path: '/music_playlist/:iAlbumId', sample: '/music_playlist/1', ...detail },
    // Some sites send their playlists with this type, and it's also a part of the address.
    { path: '/songloft_album/:iAlbumId', sample: '/songloft_album/2', ...detail },
  ],
})
