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
  // An item without a category has either 0 or null. The option needs the same value, or else it wouldn't show as selected.
  const noCategory = chosen === 0 ? 0 : null
  return {
    name,
    label: 'Category',
    options: [[noCategory, 'All Categories'], ...readList(options)],
    initial,
    // Hidden if "All Categories" is the only option.
    show: readOptions(options).length,
  }
}

/** With a photo, the form is sent as an upload, which leaves out null. So 0 replaces it, or the old category would stay. */
export const replaceNullCategory = <N extends string>(data: Values<N | 'photoPath'>, name: N): Values =>
  data.photoPath && data[name] === null ? { ...data, [name]: 0 } : data
