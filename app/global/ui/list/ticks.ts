import { shallowRef } from 'vue'
import { keepEntered } from '@/global/base/entered'

/** What is ticked in a list. Rows that haven't come yet, or come no more, stay ticked. */
export function useTicks<T>(chosen: T[], getKey: (item: T) => string) {
  const ticked = shallowRef(chosen)
  const others = (item: T) => ticked.value.filter(other => getKey(other) !== getKey(item))
  keepEntered(() => Object.fromEntries(ticked.value.map(item => [getKey(item), true]))).markSaved()
  return {
    ticked,
    isTicked: (item: T) => others(item).length < ticked.value.length,
    tick: (item: T, isOn = true) => void (ticked.value = isOn ? [...others(item), item] : others(item)),
  }
}
