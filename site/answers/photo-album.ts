import { makePost, postsOf } from '../content/posts.ts'
import {
  addUploadedPhoto,
  photoCategories,
  photosOf,
  serializeAlbum,
  type SiteAlbum,
  type SitePhoto,
  toPhotoRow,
} from '../content/photos.ts'
import { now } from '../content/days.ts'
import { findWallOwner } from '../content/walls.ts'
import { drop, ensureMarkup, getPage, isFound, refuse, requireItem, type SitePart, toMarkup } from '../site.ts'

const privacies = [
  { id: 'everyone', title: 'Everyone' },
  { id: 'friend', title: 'Friends &amp; followers' },
  { id: 'owner', title: 'Only Me' },
]

const photoAlbum: SitePart = site => {
  const { albums, photos } = photosOf(site)
  const withAlbum = requireItem(({ iAlbumId }) => albums.find(album => album.iAlbumId === Number(iAlbumId)))
  const isInAlbum =
    (album: SiteAlbum) =>
    ({ iAlbumId }: SitePhoto) =>
      iAlbumId === album.iAlbumId
  const readForm = ({ sTitle, sDescription, iCategoryId, sAuthView, sAuthComment }: Record<string, any>) => ({
    sTitle: toMarkup(sTitle),
    sDescription: ensureMarkup(sDescription),
    iCategoryId: Number(iCategoryId),
    auth: { view: sAuthView, comment: sAuthComment },
  })

  return {
    allows: ['album.view', 'album.create', 'album.edit', 'album.delete'],
    requests: {
      'photo/filter_album': ({ data }) => {
        const { sFilterBy, sSearch, iCategoryId, iUserId, sParentType, iParentId } = data
        const parent = sParentType ? `${sParentType}/${iParentId}` : ''
        const found = albums
          .filter(album => album.parent === parent)
          .filter(({ by }) => sFilterBy !== 'my' || by === Number(iUserId))
          .filter(album => isFound(sSearch, album.sTitle))
          .filter(album => !Number(iCategoryId) || album.iCategoryId === Number(iCategoryId))
          .map(album => serializeAlbum(site, album))
        if (data.sOrder === 'popular') found.sort((a, b) => b.iTotalLike - a.iTotalLike)
        return getPage(found, data.iPage, data.iLimit)
      },
      'photo/albumview': withAlbum(album => serializeAlbum(site, album)),
      'photo/listalbumphoto': withAlbum(album => photos.filter(isInAlbum(album)).map(toPhotoRow)),
      'photo/formadd': () => ({
        categoryOptions: photoCategories,
        viewOptions: privacies,
        commentOptions: privacies,
      }),
      'photo/albumcreate': ({ data, me }) => {
        if (!String(data.sTitle).trim()) return refuse('Provide a name for your album.')
        const iAlbumId = site.newId()
        const parent = data.parent_type ? `${data.parent_type}/${data.parent_id}` : ''
        albums.unshift({ iAlbumId, sModelType: 'album', by: me.iUserId, parent, iTimeStamp: now(), ...readForm(data) })
        return { iAlbumId }
      },
      'photo/albumedit': withAlbum((album, { data }) => void Object.assign(album, readForm(data))),
      'photo/albumdelete': withAlbum(album => {
        drop(albums, album)
        for (const photo of photos.filter(isInAlbum(album))) drop(photos, photo)
      }),
      'photo/delete_photos': ({ data }) => {
        for (const photo of photos.filter(({ iPhotoId }) => data.iPhotoIds.map(Number).includes(iPhotoId)))
          drop(photos, photo)
      },
      'photo/upload': call => {
        const { data } = call
        const parent = data.sParentType && !data.iAlbumId ? `${data.sParentType}/${data.iParentId}` : ''
        return addUploadedPhoto(site, call, { iAlbumId: Number(data.iAlbumId) || 0, parent })
      },
      // Creates a single post for all photos that were uploaded together.
      'photo/postfeed': ({ data, me }) => {
        const ids = String(data.sPhotoIds).split(',').map(Number)
        const sent = ids.flatMap(id => photos.find(({ iPhotoId }) => iPhotoId === id) ?? [])
        const album = albums.find(({ iAlbumId }) => iAlbumId === Number(data.iAlbumId))
        const post = {
          sActionType: album ? 'album_photo_new' : `${data.sParentType}_photo_upload`,
          oItem: album
            ? { id: album.iAlbumId, type: 'album', title: album.sTitle }
            : findWallOwner(site, data.sParentType, data.iParentId),
          sParams: { count: sent.length },
          aAttachments: sent.map(toPhotoRow),
          iTimeStamp: now(),
        }
        postsOf(site).unshift(makePost(site.newId(), me.iUserId, post))
      },
    },
  }
}

export default photoAlbum
