import type { Field, Option } from '@/global/base/form/form-settings'
import type { PageTab } from '@/global/ui/page/foot-tabs.vue'

export const tabs: PageTab[] = [
  { label: 'All Albums', address: '#/app/vtmusic_album' },
  { label: 'All Songs', address: '#/app/vtmusic_song' },
  { label: 'All Playlists', address: '#/app/vtmusic_playlist' },
  { label: 'All Artists', address: '#/app/vtmusic_artist' },
  { label: 'My Albums', address: '#/app/vtmusic_album/my' },
  { label: 'My Songs', address: '#/app/vtmusic_song/my' },
  { label: 'My Playlists', address: '#/app/vtmusic_playlist/my' },
  { label: 'My History', address: '#/app/vtmusic_history' },
  { label: 'FAQs', address: '#/app/vtmusic_faqs' },
]

export const byName: Option[] = [
  ['atoz', 'A - Z'],
  ['ztoa', 'Z - A'],
]

const orders: Option[] = [
  ['recent', 'Most Recent'],
  ['mostlike', 'Most Liked'],
  ['mostview', 'Most Viewed'],
  ['mostplay', 'Most Played'],
  ...byName,
]

/** The fields of the search panels, besides the text box. Two fields with `half` share a line. */
export const getFilterFields = ({ options = orders, hasOwner = true } = {}): Field[] => [
  { name: 'sOrder', label: 'List By', options, half: !hasOwner },
  { name: 'sOwner', label: 'Posted by', show: hasOwner, half: true },
  { name: 'sGenre', label: 'Genre', half: true },
]
