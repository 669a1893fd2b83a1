import type { Field, Fields } from '@/global/base/form/form-settings'
import { isSameId, readList } from '@/global/request/values'
import { t } from '@/global/language/language'

/** The id of the option "All Categories". */
export const ALL_CATEGORIES = -1

const day = { kind: 'date', inputProps: { optional: true }, half: true } satisfies Partial<Field>

/** The fields of the search panel. The choice of feeds depends on the category, which has them in `aFeeds`. */
export const fields: Fields = ({ iCategoryId }, { categoryOptions }) => {
  const categories = readList(categoryOptions)
  const findCategory = (id: unknown) => categories.find(category => isSameId(category.id, id))
  const feeds = readList(findCategory(iCategoryId)?.aFeeds)
  // Without any categories, the field stays hidden.
  const needsAllOption = categories.length > 0 && !findCategory(ALL_CATEGORIES)
  return [
    {
      name: 'iCategoryId',
      label: 'Category',
      options: needsAllOption ? [{ id: ALL_CATEGORIES, title: t('All Categories') }, ...categories] : categories,
      onChange: query => void (query.iFeedId = 0),
      half: true,
    },
    {
      name: 'iFeedId',
      label: 'Feed',
      options: [[0, feeds.length ? 'All Feeds' : 'No Feed'], ...feeds],
      show: categories.length,
      half: true,
    },
    { name: 'sStartDate', label: 'Start Date', ...day },
    { name: 'sEndDate', label: 'End Date', ...day },
  ]
}
