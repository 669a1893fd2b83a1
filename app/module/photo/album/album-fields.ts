import { type Field, type Option, readOptions } from '@/global/base/form/form-settings'
import type { Pictures } from '@/global/base/form/pictures'
import { isSet, readList } from '@/global/request/values'

/** The site's categories as options, with "All Categories" first. */
export function withAllCategories(categories: unknown): Option[] {
  const options = readList<Option>(categories)
  // The site may have sent that option itself, with the id 0 or an empty one.
  const hasAllCategories = readOptions(options).some(({ value }) => !isSet(value))
  return hasAllCategories || !options.length ? options : [[0, 'All Categories'], ...options]
}

/** The audience of a new album: everybody, or the first option if the site doesn't offer that. */
function getDefaultAudience(options: Option[]): unknown {
  const audiences = readOptions(options).map(({ value }) => value)
  const lacksEveryone = audiences.length > 0 && !audiences.includes('everyone')
  return lacksEveryone ? audiences[0] : 'everyone'
}

interface Choices {
  categoryOptions?: []
  viewOptions?: []
  commentOptions?: []
}

/** The fields of the forms that create and edit an album. */
export const getAlbumFields = ({ categoryOptions = [], viewOptions = [], commentOptions = [] }: Choices): Field[] => [
  { name: 'sTitle', label: 'Album Name' },
  { name: 'sDescription', label: 'Description', kind: 'markup' },
  { name: 'iCategoryId', label: 'Category', options: withAllCategories(categoryOptions) },
  {
    name: 'sAuthView',
    label: 'Privacy',
    options: viewOptions,
    initial: getDefaultAudience(viewOptions),
    isPrivacy: true,
  },
  {
    name: 'sAuthComment',
    label: 'Comment Privacy',
    options: commentOptions,
    initial: getDefaultAudience(commentOptions),
    isPrivacy: true,
  },
  {
    name: 'photos',
    label: 'Photos',
    kind: 'pictures',
    validate: (photos: Pictures) => !photos.items.length && 'Select photo to upload!',
  },
]
