import { shallowReactive } from 'vue'
import { sessionEnds } from './session'

/** Values that screens share for the length of a session. */
const storage = shallowReactive(new Map<string, unknown>())
sessionEnds.add(() => storage.clear())

export const $globalData = {
  get: <T = unknown>(key: string) => storage.get(key) as T | undefined,
  set: (key: string, value: unknown): void => void storage.set(key, value),
  /** An object that all screens share, such as what is being typed in a box that many of them open. */
  share<T extends object>(key: string, start: T): T {
    if (!storage.has(key)) storage.set(key, start)
    return storage.get(key) as T
  },
}
