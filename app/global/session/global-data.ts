import { shallowReactive } from 'vue'
import { sessionEnds } from './session'

/** Values that screens share until the session ends. */
const storage = shallowReactive(new Map<string, unknown>())
sessionEnds.add(() => storage.clear())

export const $globalData = {
  get: <T = unknown>(key: string) => storage.get(key) as T | undefined,
  set: (key: string, value: unknown): void => void storage.set(key, value),
}
