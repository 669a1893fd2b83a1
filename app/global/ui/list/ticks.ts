import { shallowRef } from 'vue'
import { keepEntered } from '@/global/visit/entered'

/**
 * What is ticked in a list. Rows that haven't come yet, or come no more, stay ticked. `read` makes a row out of what was
 * kept of it.
 */
export function useTicks<T>(name: string, chosen: T[], getKey: (item: T) => string, read: (kept: object) => T) {
  const ticked = shallowRef(chosen)
  const others = (item: T) => ticked.value.filter(other => getKey(other) !== getKey(item))
  keepEntered({
    name,
    read: () => Object.fromEntries(ticked.value.map(item => [getKey(item), true])),
    store: () => ticked.value,
    write: (rows: object[]) => (ticked.value = rows.map(read)),
  }).markSaved()
  return {
    ticked,
    isTicked: (item: T) => others(item).length < ticked.value.length,
    tick: (item: T, isOn = true) => void (ticked.value = isOn ? [...others(item), item] : others(item)),
  }
}
