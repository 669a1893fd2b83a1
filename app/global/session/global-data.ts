import { shallowReactive } from 'vue'
import { sessionEnds } from './session'

/**
 * Values that screens share until the session ends. What the member is still entering is a matter of `visit/entered.ts`,
 * and what the next start of the app has to know one of `device/storage.ts`.
 */
const values = shallowReactive(new Map<string, unknown>())
sessionEnds.add(() => values.clear())

export const $globalData = {
  get: <T = unknown>(key: string) => values.get(key) as T | undefined,
  set: (key: string, value: unknown): void => void values.set(key, value),
}
