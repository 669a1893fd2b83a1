import type { Field } from '@/global/base/FormSettings'
import type { Pictures } from '@/global/base/Pictures'

interface Choices {
  categoryOptions?: []
  viewOptions?: []
  commentOptions?: []
}

/** What a new album and a changed one ask for. */
export const getAlbumFields = (
  { categoryOptions = [], viewOptions = [], commentOptions = [] }: Choices,
  comment = 'Comment',
) =>
  [
    { name: 'sTitle', label: 'Album Name' },
    { name: 'sDescription', label: 'Description' },
    { name: 'iCategoryId', label: 'Category', options: categoryOptions },
    { name: 'sAuthView', label: 'Privacy', options: viewOptions },
    { name: 'sAuthComment', label: comment, options: commentOptions },
    {
      name: 'photos',
      label: 'Photos',
      kind: 'pictures',
      check: (photos: Pictures) => !photos.items.length && 'Select photo to upload!',
    },
  ] satisfies Field[] as Field[]
