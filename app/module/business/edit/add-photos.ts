import { createAddPhotosScreen } from '@/module/photo/add-photos-screen'

export default createAddPhotosScreen(({ id }) => {
  // The site's requests name the business in two ways. They all get both.
  const business = { iBusinessId: id, iParentId: id, sParentType: 'vtbusinesspages_business' }
  return {
    title: 'Add New Photos',
    empty: 'Please select photos to upload',
    api: 'vtbusinesspages/upload_photo',
    data: business,
    parent: business,
  }
})
