import { isSameId } from '@/global/base/Model'

interface Row {
  getId(): unknown
}

/** The place of the first record with this id, or false: 0 is a place. */
export function findItemIndex(items: Row[], id: unknown): number | false {
  const index = items.findIndex(item => isSameId(item.getId(), id))
  return index >= 0 && index
}

/** Takes the first record with this id off the list, and tells whether there was one. */
export function deleteItem(items: Row[], id: unknown): boolean {
  const index = findItemIndex(items, id)
  if (index !== false) items.splice(index, 1)
  return index !== false
}
