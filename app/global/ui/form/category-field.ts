import { type Field, readOptions, type Values } from '@/global/base/form/form-settings'
import { readList } from '@/global/request/values'

interface Settings<N extends string> {
  name: N
  /** The item's present category. It's 0 if the server has sent an item without a category. */
  chosen: unknown
  options: unknown
  initial?: unknown
}

/** Makes the category field of an event or a group, which can also be without a category. */
export function getCategoryField<N extends string>({ name, chosen, options, initial }: Settings<N>): Field<N> {
  // Both stand for no category. It must be the one that the item has, or else it wouldn't show as selected.
  const noCategory = chosen === 0 ? 0 : null
  return {
    name,
    label: 'Category',
    options: [[noCategory, 'All Categories'], ...readList(options)],
    initial,
    show: readOptions(options).length,
  }
}

/**
 * Sends 0 for no category if there is a photo: an upload leaves out null, so the server would keep the old category.
 */
export const replaceNullCategory = <N extends string>(data: Values<N | 'photoPath'>, name: N): Values =>
  data.photoPath && data[name] === null ? { ...data, [name]: 0 } : data
