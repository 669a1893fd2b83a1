import { imagesOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import type { ListSettings } from '@/global/base/list/list-settings'
import { onDestroyed } from '@/global/visit/while-open'
import { Photo, photoDeleted, type PhotoParent } from '../photo'

/**
 * Makes the list of an item's photos. `PhotoGrid` draws it.
 *
 *     const photos = createPhotoList(() => ({ iParentId: group.getId(), sParentType: group.getType() }))
 *
 * A tap on a photo opens the viewer, where one can swipe through all photos of this parent.
 */
export function createPhotoList(
  getParent: () => PhotoParent,
  settings: Partial<ListSettings<Photo>> = {},
): ListController<Photo> {
  const list = new ListController<Photo>({
    itemModel: Photo,
    apiService: 'photo/fetch_photo',
    query: () => ({ ...getParent(), sOrder: 'recent', iAmountOfPhoto: 24 }),
    getItemExtraData: getParent,
    noMoreText: 'No more photos',
    emptyText: 'No photos found.',
    icon: imagesOutline,
    ...settings,
  })
  onDestroyed(photoDeleted.add(id => void list.remove(id)))
  return list
}
