import type { Field, Option } from '@/global/base/form/form-settings'
import { readList } from '@/global/request/values'
import { getPrivacyFields, type PrivacyChoices } from '@/global/ui/form/privacy-fields'

/** The site's categories as options, after "All Categories". */
export const withAllCategories = (categories: unknown): Option[] => [[0, 'All Categories'], ...readList(categories)]

interface Choices extends PrivacyChoices {
  categoryOptions?: Option[]
}

/** The fields that the forms for adding and for editing a video have in common. */
export const getVideoFields = ({ categoryOptions, ...choices }: Choices) =>
  [
    { name: 'title', label: 'Video title', required: 'Video title is required' },
    { name: 'description', label: 'Description', kind: 'markup' },
    { name: 'tags', label: 'Tags', placeholder: 'Tags (Keywords)' },
    {
      name: 'category_id',
      label: 'Category',
      options: withAllCategories(categoryOptions),
      show: readList(categoryOptions).length,
    },
    ...getPrivacyFields(choices),
  ] satisfies Field[]
