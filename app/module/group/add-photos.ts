import { createAddPhotosScreen } from '@/module/photo/add-photos-screen'

export default createAddPhotosScreen(({ iGroupId }) => {
  const group = { iGroupId, iParentId: iGroupId, sParentType: 'group' }
  return {
    title: 'Add Photo',
    empty: 'Please select photos to upload',
    api: 'photo/upload',
    data: group,
    parent: group,
  }
})
