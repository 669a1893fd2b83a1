import { $history } from '@/global/navigation/router'
import { formScreen } from '@/global/ui/form/form-screen'
import { ListingPhotos } from './listing-photos'

/**
 * The form that adds photos to a listing. Each photo is uploaded as soon as it's picked. "Save" sends those that
 * failed, and opens the listing.
 */
export default formScreen(({ id }) => {
  const photos = new ListingPhotos(id)
  return {
    title: 'Add New Photos',
    data: { photos },
    fields: [
      {
        name: 'photos',
        label: 'Photos',
        kind: 'pictures',
        // Without a message, this only disables "Save".
        validate: () => !photos.items.length,
      },
    ],
    pictures: 'photos',
    next: () => $history.backTo(`/app/classified/${id}`),
  }
})
