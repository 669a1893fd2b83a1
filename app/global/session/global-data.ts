import { shallowReactive } from 'vue'

/**
 * Values that screens share. For text that the member is still entering, use `visit/entered.ts`.
 * For what must survive a restart of the app, use `device/storage.ts`.
 */
const values = shallowReactive(new Map<string, unknown>())

export const $globalData = {
  get: <T = unknown>(key: string) => values.get(key) as T | undefined,
  set: (key: string, value: unknown): void => void values.set(key, value),
}
