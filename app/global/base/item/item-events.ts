import { createEvent } from '@/global/events'
import { changeFailed } from '@/global/request/changes'
import { Model } from './model'

/** The site has deleted this item. It leaves every list by itself, whatever screen is open by then. */
export const itemDeleted = createEvent<Model>()

/** The site has done something else with it, such as letting the member join. What is open and shows it is read again. */
export const itemActed = createEvent<Model>()
changeFailed.add(item => void (item instanceof Model && itemActed.emit(item)))

/** The member has changed these fields of an item. Lists that have it as well take them over. */
export const itemChanged = createEvent<{ item: Model; fields: object }>()

export function changeItem(item: object, fields: object): void {
  Object.assign(item, fields)
  if (item instanceof Model) itemChanged.emit({ item, fields })
}
