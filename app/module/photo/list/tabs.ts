import type { Option } from '@/global/base/form/form-settings'
import type { PageTab } from '@/global/ui/page/foot-tabs.vue'

/** The tabs of the three screens that list albums and photos. */
export const tabs: PageTab[] = [
  { label: 'Albums', address: '#/app/albums' },
  { label: 'Photos', address: '#/app/photos' },
  { label: 'My Albums', address: '#/app/albums/my' },
]

export const newAlbum = { to: '#/app/albums/add', label: 'Add Album', permission: 'album.create' } as const

export const orders: Option[] = [
  ['recent', 'Most Recent'],
  ['popular', 'Most Popular'],
]
