import { shallowReactive } from 'vue'
import { sessionEnds } from './session'

/** Values that screens share until the session ends. */
const storage = shallowReactive(new Map<string, unknown>())
sessionEnds.add(() => storage.clear())

export const $globalData = {
  get: <T = unknown>(key: string) => storage.get(key) as T | undefined,
  set: (key: string, value: unknown): void => void storage.set(key, value),
  /**
   * Answers the object with this key, which is `start` at first. It can hold a text that the member is writing, for
   * example.
   */
  share<T extends object>(key: string, start: T): T {
    if (!storage.has(key)) storage.set(key, start)
    return storage.get(key) as T
  },
}
