import { type Field, type Option, readOptions } from '@/global/base/form/form-settings'
import type { Pictures } from '@/global/base/form/pictures'
import { isSet, readList } from '@/global/request/values'

/** The site's categories, after "All Categories" if the site doesn't send a choice for that. */
export function getCategories(categories: unknown): Option[] {
  const options = readOptions(categories)
  const hasNone = !options.length || options.some(({ value }) => !isSet(value))
  return [...(hasNone ? [] : [[0, 'All Categories'] satisfies Option]), ...readList<Option>(categories)]
}

/** Who may see a new album: everybody, unless the site doesn't offer that. */
function getAudience(options: Option[]): unknown {
  const offered = readOptions(options).map(({ value }) => value)
  return offered.includes('everyone') ? 'everyone' : (offered[0] ?? 'everyone')
}

interface Choices {
  categoryOptions?: []
  viewOptions?: []
  commentOptions?: []
}

/** What a new album and a changed one ask for. */
export const getAlbumFields = ({ categoryOptions = [], viewOptions = [], commentOptions = [] }: Choices) =>
  [
    { name: 'sTitle', label: 'Album Name' },
    { name: 'sDescription', label: 'Description', kind: 'markup' },
    { name: 'iCategoryId', label: 'Category', options: getCategories(categoryOptions) },
    { name: 'sAuthView', label: 'Privacy', options: viewOptions, start: getAudience(viewOptions), isPrivacy: true },
    {
      name: 'sAuthComment',
      label: 'Comment Privacy',
      options: commentOptions,
      start: getAudience(commentOptions),
      isPrivacy: true,
    },
    {
      name: 'photos',
      label: 'Photos',
      kind: 'pictures',
      check: (photos: Pictures) => !photos.items.length && 'Select photo to upload!',
    },
  ] satisfies Field[] as Field[]
