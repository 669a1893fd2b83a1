import { Pictures, sendPicture } from '@/global/base/form/pictures'
import { readInteger, readList, readText } from '@/global/request/values'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { unescapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import { deleteUpload, loadNewestPhotos } from '../find-uploaded'
import { getAlbumFields } from './album-fields'

/** `kind` is for the POST, which would otherwise count as a change by the member. */
const fresh = { kind: 'load', cache: false } as const

async function loadAlbumForm(iAlbumId: string, sItemType: string): Promise<Reply> {
  const fields = 'id,title,desc,auth,category,stats'
  const [choices, photos, album] = await Promise.all([
    $http2.post('photo/formadd', { sItemType }, fresh),
    $http2.get('photo/listalbumphoto', { iAlbumId, iAmountOfPhoto: 500, sParentType: sItemType }, fresh),
    $http2.get('photo/albumview', { iAlbumId, sItemType, fields }, { ...fresh, replyNeeds: 'iAlbumId' }),
  ])
  return { choices, photos, album }
}

/** The form that edits an album, and adds or deletes its photos. */
export default formScreen(({ iAlbumId, sItemType = '' }) => {
  const parent = { iParentId: iAlbumId, sParentType: sItemType || 'album' }
  const photos = new Pictures({
    deleteRemoved: iPhotoIds =>
      $http2.post('photo/delete_photos', { iPhotoIds, sParentType: sItemType }, { replyNeeds: 'nothing' }),
    loadPictures: () => loadNewestPhotos(parent),
    deleteUpload: src => deleteUpload(src, parent),
    upload: src => sendPicture('photo/upload', src, { iAlbumId, sItemType }),
  })
  return {
    title: 'Edit Album',
    load: { api: 'photo/albumview', request: () => loadAlbumForm(iAlbumId, sItemType) },
    fill: reply => {
      const { album } = reply
      photos.showLoaded(
        readList(reply.photos).map(({ iPhotoId: id, sPhotoUrl: src, sTitle: title }) => ({ id, src, title })),
      )
      return {
        iAlbumId: album.iAlbumId,
        sTitle: unescapeHTML(album.sTitle),
        sDescription: readText(album.sDescription),
        sAuthComment: album.auth?.comment,
        sAuthView: album.auth?.view,
        iCategoryId: readInteger(album.iCategoryId),
        sItemType: album.sModelType,
        photos,
      }
    },
    // The site itself chooses the category and privacy of a listing's album. Without options, these fields aren't shown.
    fields: (_data, { choices }) => getAlbumFields(sItemType === 'vtlistings_album' ? {} : choices),
    api: 'photo/albumedit',
    body: ({ photos: _, ...album }) => album,
    pictures: 'photos',
  }
})
