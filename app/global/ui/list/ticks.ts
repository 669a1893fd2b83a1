import { shallowRef } from 'vue'
import { keepEntered } from '@/global/visit/entered'

/**
 * Holds the rows that are ticked in a list, even those that the list hasn't loaded. The ticks are stored like other
 * input, and `restore` turns a stored row back into an item.
 */
export function useStoredTicks<T>(
  name: string,
  initial: T[],
  getKey: (item: T) => string,
  restore: (row: object) => T,
) {
  const ticked = shallowRef(initial)
  const { markSaved } = keepEntered({
    name,
    // Has a field for each ticked row, so that another order of the same rows doesn't count as a change.
    read: () => Object.fromEntries(ticked.value.map(item => [getKey(item), true])),
    store: () => ticked.value,
    write: (rows: object[]) => (ticked.value = rows.map(restore)),
  })
  // The initial ticks aren't the member's own input.
  markSaved()

  const isTicked = (item: T) => ticked.value.some(other => getKey(other) === getKey(item))
  function tick(item: T, isOn = true) {
    const others = ticked.value.filter(other => getKey(other) !== getKey(item))
    ticked.value = isOn ? [...others, item] : others
  }
  return { ticked, isTicked, tick }
}
