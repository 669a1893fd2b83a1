import { type Field, readOptions, type Values } from '@/global/base/form/form-settings'
import { readList } from '@/global/request/values'

interface Settings<N extends string> {
  name: N
  /** Where there is none, the site has 0 in what it sends. */
  chosen: unknown
  options: unknown
  start?: unknown
}

/** The category of something that may have none. */
export const getCategoryField = <N extends string>({ name, chosen, options, start }: Settings<N>): Field<N> => ({
  name,
  label: 'Category',
  options: [[chosen === 0 ? 0 : null, 'All Categories'], ...readList(options)],
  start,
  show: readOptions(options).length,
})

/** What is null stays out of an upload, and the site would keep the last category. */
export const prepareCategory = <N extends string>(data: Values<N | 'photoPath'>, name: N): Values =>
  data.photoPath && data[name] === null ? { ...data, [name]: 0 } : data
