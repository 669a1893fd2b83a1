import { createEvent } from '@/global/events'
import { changeFailed } from '@/global/request/changes'
import { isSameItem } from '@/global/request/values'
import { onDestroyed } from '@/global/visit/while-open'
import { Model } from './model'

/** Emitted when the server has deleted an item. All lists then remove it, also on screens that aren't open. */
export const itemDeleted = createEvent<Model>()

/** Emitted after an action on an item, such as joining a group, so that lists and pages that show the item are reloaded. */
export const itemOutdated = createEvent<Model>()
// After a failed action, because somebody else may have changed the item. Other records, such as forms, are in no list.
changeFailed.add(record => {
  if (record instanceof Model) itemOutdated.emit(record)
})

/** Emitted when the app itself has changed some fields of an item, for example after a tap on "Like". */
export const itemChanged = createEvent<{ item: object; fields: object }>()

/** Updates the records that `getItems` returns when the member changes the same item elsewhere, for example likes it. */
export function keepItemsInSync(getItems: () => Model[]): void {
  const update = ({ item, fields }: { item: object; fields: object }) => {
    for (const other of getItems()) if (isSameItem(item, other)) Object.assign(other, fields)
  }
  onDestroyed(itemChanged.add(update))
}
