import { Pictures, sendPicture } from '@/global/base/form/pictures'
import type { English } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import { formScreen } from '@/global/ui/form/form-screen'
import { deleteUpload, loadNewestPhotos } from './find-uploaded'
import type { PhotoParent } from './photo'

interface Target {
  title: English
  /** Shown when the member saves without having picked a photo. */
  empty: English
  /** The request that uploads one photo, and the fields that it sends along. */
  api: string
  data: Record<string, unknown>
  /** The item that the photos belong to. A post in its feed announces them. */
  parent: PhotoParent
}

/**
 * Makes the screen that adds photos to an event, a group and so on.
 *
 *     export default createAddPhotosScreen(({ iGroupId }) => ({ title: 'Add Photo', api: 'photo/upload', … }))
 */
export const createAddPhotosScreen = (getTarget: (props: any) => Target) =>
  formScreen(props => {
    const { title, empty, api, data, parent } = getTarget(props)
    const photos = new Pictures({
      loadPictures: () => loadNewestPhotos(parent),
      deleteUpload: src => deleteUpload(src, parent),
      upload: src => sendPicture(api, src, data),
      announce: ids => $http2.post('photo/postfeed', { sPhotoIds: ids.join(), ...parent }),
    })
    return {
      title,
      data: { photos },
      fields: [{ name: 'photos', label: 'Photos', kind: 'pictures', validate: () => !photos.items.length && empty }],
      pictures: 'photos',
    }
  })
