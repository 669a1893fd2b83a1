import { createEvent } from '@/global/events'
import { changeFailed } from '@/global/request/changes'
import { onGone } from '@/global/visit/while-open'
import { Model } from './model'

/** The site has deleted this item. It leaves every list by itself, whatever screen is open by then. */
export const itemDeleted = createEvent<Model>()

/** The site has done something else with it, such as letting the member join. What is open and shows it is read again. */
export const itemOutdated = createEvent<Model>()
changeFailed.add(item => void (item instanceof Model && itemOutdated.emit(item)))

/** The member has changed these fields of an item. */
const itemChanged = createEvent<{ item: Model; fields: object }>()

export function changeItem(item: object, fields: object): void {
  Object.assign(item, fields)
  if (item instanceof Model) itemChanged.emit({ item, fields })
}

/** Another screen may know the same thing by another class. Only what has no type may be anything. */
export const isSameItem = (a: Model, b: Model): boolean =>
  (a.constructor === b.constructor || !!a.getType()) && a.cacheKey() === b.cacheKey()

/** For whatever shows items: the same one may stand in several places, and changes in all of them. */
export function followChanges(getItems: () => Model[]): void {
  const take = ({ item, fields }: { item: Model; fields: object }) => {
    for (const other of getItems()) if (isSameItem(item, other)) Object.assign(other, fields)
  }
  onGone(itemChanged.add(take))
}
