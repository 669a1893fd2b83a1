import { discOutline } from 'ionicons/icons'
import { definePackage, type Screen } from '@/global/screens'
import { tabs } from './tabs'
import type { Kind } from './tune'

const home = { page: 'tunehall', history: { title: 'Tunehall', isRoot: true } } satisfies Partial<Screen>

/** The screens for albums, songs or playlists: two lists, the page of a single one, and its form. */
const getTuneScreens = (kind: Kind, sample: number): Screen[] => {
  const path = `/vtmusic_${kind}`
  const importTunesPage = () => import('./tunes.vue')
  return [
    { path, component: importTunesPage, props: { kind }, ...home },
    { path: `${path}/my`, component: importTunesPage, props: { kind, isMine: true }, ...home },
    {
      path: `${path}/:id`,
      sample: `${path}/${sample}`,
      props: { kind },
      component: () => import('./tune-page.vue'),
    },
    {
      path: `${path}/:id/edit`,
      sample: `${path}/${sample}/edit`,
      props: { kind },
      component: () => import('./edit/edit-tune'),
      history: false,
    },
  ]
}

/** A tab of an artist's page. `end` is what follows the artist's id in the address of the tab. */
const getArtistScreen = (tab: string, end = ''): Screen => ({
  path: `/vtmusic_artist/:id${end}`,
  sample: `/vtmusic_artist/32${end}`,
  component: () => import('./artist-page.vue'),
  page: 'artist',
  props: { tab },
})

/** Tunehall, the site's music catalogue. In addresses and requests, its name is `vtmusic`. */
export default definePackage({
  name: 'vtmusic',
  feed: () => import('./feed'),
  menu: [{ label: 'Tunehall', icon: discOutline, address: '#/app/vtmusic_album' }],
  screens: [
    ...getTuneScreens('album', 2),
    ...getTuneScreens('song', 2),
    ...getTuneScreens('playlist', 1),
    {
      path: '/vtmusic_artist',
      component: () => import('./artists.vue'),
      ...home,
      history: { title: 'Artists', isRoot: true },
    },
    getArtistScreen('info'),
    getArtistScreen('songs', '/songs'),
    getArtistScreen('albums', '/albums'),
    // Unlike the other tabs, these two aren't roots, so going back from them leads to the previous tab.
    { path: '/vtmusic_history', component: () => import('./history.vue'), page: home.page },
    {
      path: '/vtmusic_faqs',
      component: () => import('@/global/ui/page/faq-page.vue'),
      props: { title: 'FAQs', api: 'vtmusic/fetch_faqs', tabs },
      page: home.page,
    },
    {
      path: '/vtmusic_addplaylist/:iItemId/:sType',
      sample: '/vtmusic_addplaylist/3/vtmusic_song',
      component: () => import('./add-to-playlist.vue'),
      history: false,
    },
  ],
})
