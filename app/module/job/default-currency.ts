import { readOptions } from '@/global/base/form/form-settings'
import { isSet, readList } from '@/global/request/values'

/** The currency that the site marks as the default (the last one, if it marks several), or else the first of all. */
export function getDefaultCurrency(options: unknown): unknown {
  const marked = readList(options).filter(({ is_default }) => isSet(is_default))
  const currency = readOptions(marked).at(-1) ?? readOptions(options)[0]
  return currency?.value ?? ''
}
