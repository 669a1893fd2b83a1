import type { Screen } from '@/global/screens'

const page = () => import('./viewer/photo-page.vue')
const album = () => import('./album/album-page.vue')
const albums = () => import('./album/albums.vue')

/** Items of these types are photos, and their links name nothing else. */
const types = {
  album_photo: 'AlbumPhotoDetail',
  advalbum_photo: 'AdvalbumPhotoDetail',
  group_photo: 'GroupPhotoDetail',
  advgroup_photo: 'AdvgroupPhotoDetail',
  event_photo: 'EventPhotoDetail',
  vtevent_photo: 'VteventPhotoDetail',
  classified_photo: 'ClassifiedPhotoDetail',
  vtlistings_photo: 'VtlistingsPhotoDetail',
  vtbusinesspages_photo: 'VtbusinesspagesPhotoDetail',
}

const home = {
  permission: 'album.view',
  page: 'photos',
  history: { title: 'Photos', isRoot: true },
} satisfies Partial<Screen>

export default [
  { name: 'PhotoAddAlbums', path: '/albums/add', component: () => import('./album/add-album'), history: false },
  {
    name: 'PhotoAddAlbumParent',
    path: '/albums/add/:sParentType/:iParentId',
    sample: '/albums/add/vtlistings_listing/7',
    component: () => import('./album/add-album'),
    history: false,
  },
  {
    name: 'PhotoEditAlbums',
    path: '/albums/edit/:iAlbumId',
    sample: '/albums/edit/62',
    component: () => import('./album/edit-album'),
    history: false,
  },
  {
    name: 'PhotoEditAlbumsType',
    path: '/albums/edit/:iAlbumId/:sItemType',
    sample: '/albums/edit/62/album',
    component: () => import('./album/edit-album'),
    history: false,
  },
  { name: 'PhotoMyAlbum', path: '/albums/my', component: albums, props: { isMine: true }, ...home },
  { name: 'PhotoBrowseAlbum', path: '/albums', component: albums, ...home },
  { name: 'PhotoAlbumDetail', path: '/album/:iAlbumId', sample: '/album/62', component: album },
  { name: 'PhotoAlbumDetailType', path: '/album/:iAlbumId/:sItemType', sample: '/album/61/album', component: album },
  { name: 'PhotoAdvAlbumDetail', path: '/advalbum_album/:iAlbumId', sample: '/advalbum_album/63', component: album },
  {
    name: 'PhotoSlider',
    path: '/photos/:sParentType/:iParentId/:sItemType/:iPhotoId',
    sample: '/photos/album/62/album_photo/880',
    component: page,
  },
  ...Object.entries(types).map(([sItemType, name]) => ({
    name,
    path: `/${sItemType}/:iPhotoId`,
    sample: `/${sItemType}/890`,
    component: page,
    props: { sItemType },
  })),
  {
    name: 'userPhotos',
    path: '/user_photos/:iUserId',
    sample: '/user_photos/6',
    component: () => import('./list/member-photos.vue'),
  },
  { name: 'PhotoBrowsePhoto', path: '/photos', component: () => import('./list/photos.vue'), ...home },
] satisfies Screen[] as Screen[]
