import { createEvent } from '@/global/events'
import type { Model } from './model'

/** The site has deleted something: it leaves every list, also when the row or the page that asked is gone by then. */
export const itemDeleted = createEvent<Model>()

/** The member has changed these fields of it: they hold wherever else it's shown. */
export const itemChanged = createEvent<{ item: Model; fields: object }>()

/** Changes a record here and in every list that has it. */
export function changeItem(item: Model, fields: object): void {
  Object.assign(item, fields)
  itemChanged.emit({ item, fields })
}
