import { type Field, type Option, readOptions } from '@/global/base/FormSettings'
import { readList } from '@/global/base/values'

/** The site's categories, and before them what stands for none. */
export const withAll = (categories: unknown): Option[] => [[0, 'All Categories'], ...readList(categories)]

interface Choices {
  categoryOptions?: Option[]
  viewOptions?: Option[]
  commentOptions?: Option[]
}

const getFirst = (options?: Option[]) => readOptions(options)[0]?.value ?? 'everyone'

/** What a new video and a changed one ask for. */
export const getVideoFields = ({ categoryOptions, viewOptions, commentOptions }: Choices) =>
  [
    { name: 'title', label: 'Video title', required: 'Video title is required' },
    { name: 'description', label: 'Description', kind: 'long' },
    { name: 'tags', label: 'Tags', placeholder: 'Tags (Keywords)' },
    {
      name: 'category_id',
      label: 'Category',
      options: withAll(categoryOptions),
      show: readList(categoryOptions).length,
    },
    { name: 'auth_view', label: 'Privacy', options: viewOptions, start: getFirst(viewOptions) },
    { name: 'auth_comment', label: 'Comment Privacy', options: commentOptions, start: getFirst(commentOptions) },
  ] satisfies Field[]
