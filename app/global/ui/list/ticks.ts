import { shallowRef } from 'vue'
import { keepEntered } from '@/global/visit/entered'

/**
 * Holds the rows that are ticked in a list, even those that the list hasn't loaded. The ticks are stored like other
 * input, and `read` turns a stored row back into an item.
 */
export function useStoredTicks<T>(name: string, initial: T[], getKey: (item: T) => string, read: (kept: object) => T) {
  const ticked = shallowRef(initial)
  const getOtherTicked = (item: T) => ticked.value.filter(other => getKey(other) !== getKey(item))
  keepEntered({
    name,
    read: () => Object.fromEntries(ticked.value.map(item => [getKey(item), true])),
    store: () => ticked.value,
    write: (rows: object[]) => (ticked.value = rows.map(read)),
  }).markSaved()
  return {
    ticked,
    isTicked: (item: T) => getOtherTicked(item).length < ticked.value.length,
    tick: (item: T, isOn = true) => void (ticked.value = isOn ? [...getOtherTicked(item), item] : getOtherTicked(item)),
  }
}
