import { createAddPhotosScreen } from '@/module/photo/add-photos-screen'

export default createAddPhotosScreen(({ id }) => ({
  title: 'Upload Photos',
  empty: 'Please add photo(s) to upload.',
  api: 'event/uploadPhotos',
  data: { iEventId: id },
  parent: { sParentType: 'event', iParentId: id },
}))
