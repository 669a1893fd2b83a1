import { defineScreens, type Screen } from '@/global/screens'

const page = () => import('./viewer/photo-page.vue')
const album = () => import('./album/album-page.vue')
const albums = () => import('./album/albums.vue')

/** All types of photos. Their links consist of only the type and the photo's id. */
const types = [
  'album_photo',
  'advalbum_photo',
  'group_photo',
  'advgroup_photo',
  'event_photo',
  'vtevent_photo',
  'classified_photo',
  'vtlistings_photo',
  'vtbusinesspages_photo',
]

/** The lists of photos and albums are tabs of one page. */
const tab = {
  permission: 'album.view',
  page: 'photos',
  history: { title: 'Photos', isRoot: true },
} satisfies Partial<Screen>

export default defineScreens([
  { path: '/albums/add', component: () => import('./album/add-album'), history: false },
  {
    path: '/albums/add/:sParentType/:iParentId',
    sample: '/albums/add/vtlistings_listing/7',
    component: () => import('./album/add-album'),
    history: false,
  },
  {
    path: '/albums/edit/:iAlbumId',
    sample: '/albums/edit/62',
    component: () => import('./album/edit-album'),
    history: false,
  },
  {
    path: '/albums/edit/:iAlbumId/:sItemType',
    sample: '/albums/edit/62/album',
    component: () => import('./album/edit-album'),
    history: false,
  },
  { path: '/albums/my', component: albums, props: { isMine: true }, ...tab },
  { path: '/albums', component: albums, ...tab },
  { path: '/album/:iAlbumId', sample: '/album/62', component: album },
  { path: '/album/:iAlbumId/:sItemType', sample: '/album/61/album', component: album },
  { path: '/advalbum_album/:iAlbumId', sample: '/advalbum_album/63', component: album },
  {
    path: '/photos/:sParentType/:iParentId/:sItemType/:iPhotoId',
    sample: '/photos/album/62/album_photo/880',
    component: page,
  },
  ...types.map(sItemType => ({
    path: `/${sItemType}/:iPhotoId`,
    sample: `/${sItemType}/890`,
    component: page,
    props: { sItemType },
  })),
  {
    path: '/user_photos/:iUserId',
    sample: '/user_photos/6',
    component: () => import('./list/member-photos.vue'),
  },
  { path: '/photos', component: () => import('./list/photos.vue'), ...tab },
])
