import { createAddPhotosScreen } from '@/module/photo/add-photos-screen'

export default createAddPhotosScreen(({ id }) => {
  const business = { iBusinessId: id, iParentId: id, sParentType: 'vtbusinesspages_business' }
  return {
    title: 'Add New Photos',
    empty: 'Please select photos to upload',
    api: 'vtbusinesspages/upload_photo',
    data: business,
    parent: business,
  }
})
