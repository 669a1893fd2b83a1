import { shallowReactive } from 'vue'
import { sessionEnds } from './session'

/**
 * Values that screens share until the session ends. For text that the member is still entering, use `visit/entered.ts`.
 * For what must survive a restart of the app, use `device/storage.ts`.
 */
const values = shallowReactive(new Map<string, unknown>())
sessionEnds.add(() => values.clear())

export const $globalData = {
  get: <T = unknown>(key: string) => values.get(key) as T | undefined,
  set: (key: string, value: unknown): void => void values.set(key, value),
}
