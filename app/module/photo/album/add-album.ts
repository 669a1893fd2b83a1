import type { Field } from '@/global/base/form/form-settings'
import { Pictures, sendPicture } from '@/global/base/form/pictures'
import type { English } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { formScreen } from '@/global/ui/form/form-screen'
import { deleteUpload, loadNewestPhotos } from '../find-uploaded'
import type { PhotoParent } from '../photo'
import { getAlbumFields } from './album-fields'

const placeholders: Record<string, English> = { sTitle: 'Album name', sDescription: 'Description' }

/** The form stays open if photos failed to upload. The album exists by then, so only the photos can be changed. */
const lockSavedField = (field: Field): Field =>
  field.name === 'photos'
    ? { ...field, note: 'Your album has been created. Only photos are missing.' }
    : { ...field, inputProps: { disabled: true } }

/** The form that creates an album with its first photos, for the member or for a listing. */
export default formScreen(({ sParentType, iParentId }) => {
  /** The listing that the album belongs to, with the names that these requests have for it. */
  const listing = sParentType && { parent_type: sParentType, parent_id: iParentId }
  /** The new album, as the parent of its photos. */
  const toPhotoParent = ({ iAlbumId }: Reply): PhotoParent => ({
    iParentId: iAlbumId,
    sParentType: listing ? 'vtlistings_album' : 'album',
  })
  const photos = new Pictures({
    loadPictures: reply => loadNewestPhotos(toPhotoParent(reply)),
    deleteUpload: (src, reply) => deleteUpload(src, toPhotoParent(reply)),
    upload: (src, { iAlbumId }) => sendPicture('photo/upload', src, { iAlbumId, sParentType }),
    announce: (ids, { iAlbumId }) =>
      $http2.post('photo/postfeed', { iAlbumId, sPhotoIds: ids.join(), sParentType, iParentId }),
  })
  return {
    title: 'Add Album',
    load: { api: 'photo/formadd', data: { ...listing } },
    data: {
      sTitle: '',
      sDescription: '',
      iCategoryId: 0,
      // Searches find the album.
      iSearch: 1,
      ...listing,
      photos,
    },
    fields: (_data, reply) => {
      const fields = getAlbumFields(reply).map(field => ({ ...field, placeholder: placeholders[field.name] }))
      return photos.isFormSaved ? fields.map(lockSavedField) : fields
    },
    api: 'photo/albumcreate',
    body: ({ photos: _, ...album }) => album,
    sendOptions: { replyNeeds: 'iAlbumId' },
    pictures: 'photos',
  }
})
