import { Pictures, sendPicture } from '@/global/base/form/pictures'
import type { English } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import { formScreen } from '@/global/ui/form/form-screen'
import { deleteIfUploaded, readNewest } from './find-sent'
import type { PhotoParent } from './photo'

interface Target {
  title: English
  /** The message if the member has picked none. */
  empty: English
  /** The request that uploads one photo, and what else it sends. */
  api: string
  data: Record<string, unknown>
  /** What the photos belong to. They are announced in its feed. */
  wall: PhotoParent
}

/**
 * A screen that sends photos to an event, a group and so on.
 *
 *     export default addPhotosScreen(({ iGroupId }) => ({ title: 'Add Photo', api: 'photo/upload', data: { iGroupId }, … }))
 */
export const addPhotosScreen = (getTarget: (props: any) => Target) =>
  formScreen(props => {
    const { title, empty, api, data, wall } = getTarget(props)
    const photos = new Pictures({
      read: () => readNewest(wall),
      deleteIfUploaded: photo => deleteIfUploaded(photo, wall),
      add: src => sendPicture(api, src, data),
      announce: ids => $http2.post('photo/postfeed', { sPhotoIds: ids.join(), ...wall }),
    })
    return {
      title,
      data: { photos },
      fields: [{ name: 'photos', label: 'Photos', kind: 'pictures', check: () => !photos.items.length && empty }],
      api,
      sending: { via: photos.save },
    }
  })
