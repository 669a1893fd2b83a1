import { defineScreens, type Screen } from '@/global/screens'

const importPhotoPage = () => import('./viewer/photo-page.vue')
const importAlbumPage = () => import('./album/album-page.vue')
const importAlbumsPage = () => import('./album/albums.vue')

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
  { path: '/albums/my', component: importAlbumsPage, props: { isMine: true }, ...tab },
  { path: '/albums', component: importAlbumsPage, ...tab },
  { path: '/album/:iAlbumId', alias: '/advalbum_album/:iAlbumId', sample: '/album/62', component: importAlbumPage },
  { path: '/album/:iAlbumId/:sItemType', sample: '/album/61/album', component: importAlbumPage },
  {
    path: '/photos/:sParentType/:iParentId/:sItemType/:iPhotoId',
    sample: '/photos/album/62/album_photo/880',
    component: importPhotoPage,
  },
  ...types.map(sItemType => ({
    path: `/${sItemType}/:iPhotoId`,
    sample: `/${sItemType}/890`,
    component: importPhotoPage,
    props: { sItemType },
  })),
  {
    path: '/user_photos/:iUserId',
    sample: '/user_photos/6',
    component: () => import('./list/member-photos.vue'),
  },
  { path: '/photos', component: () => import('./list/photos.vue'), ...tab },
])
