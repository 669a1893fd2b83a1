import type { Field, Fields } from '@/global/base/form/form-settings'
import { isSameId, readList } from '@/global/request/values'
import { t } from '@/global/language/language'

/** The id of the category "All Categories". */
export const ALL = -1

const day = { kind: 'date', inputProps: { optional: true }, half: true } satisfies Partial<Field>

/** The fields of the search panel. The choice of feeds depends on the category. */
export const fields: Fields = ({ iCategoryId }, { categoryOptions }) => {
  const categories = readList(categoryOptions)
  const lacksAll = categories.length > 0 && !categories.some(({ id }) => isSameId(id, ALL))
  const feeds = readList(categories.find(({ id }) => isSameId(id, iCategoryId))?.aFeeds)
  return [
    {
      name: 'iCategoryId',
      label: 'Category',
      options: lacksAll ? [{ id: ALL, title: t('All Categories') }, ...categories] : categories,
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
