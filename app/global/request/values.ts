import { toRaw } from 'vue'

// The server sends the same value in different forms, for example true, 1 or "1". These functions read all of them.

export type Id = number | string | undefined
/** True, 1 or "1" for yes. */
export type Flag = boolean | number | string | null | undefined
/** A number if a member has named a goal "10"; `false` or `null` if there is no text. */
export type Text = string | number | boolean | null | undefined
export type Count = number | string | null | undefined

export const isSet = (flag: unknown): boolean => !!flag && flag !== '0'

/** Returns an empty text for `true`, `false`, `null` and objects. */
export const readText = (text: unknown): string =>
  typeof text === 'string' || typeof text === 'number' ? String(text) : ''

export const readInteger = (value: unknown): number => parseInt(String(value), 10) || 0

/**
 * The server may send an empty list as `false` or `null`, and a list from which it has removed a row as an object with
 * numeric keys. Rows that are `null` are left out.
 */
export const readList = <T extends object = Record<string, any>>(list: unknown): T[] => tryReadList<T>(list) ?? []

/** Like `readList`, but returns undefined if the value is something else than a list. */
export function tryReadList<T extends object = Record<string, any>>(list: unknown): T[] | undefined {
  if (!list) return []
  const isList = typeof list === 'object' && (Array.isArray(list) || Object.keys(list).every(key => /^\d+$/.test(key)))
  return isList ? Object.values(list).filter(row => row !== null && typeof row === 'object') : undefined
}

/** Like `readList`, for a list of texts. */
export const readTexts = (list: unknown): string[] =>
  Object.values((typeof list === 'object' && list) || [])
    .map(readText)
    .filter(text => text)

/** 7 and "7" are the same id. */
export const isSameId = (a: unknown, b: unknown): boolean => String(a) === String(b)

/**
 * Whether two records stand for the same item, because each place that shows an item can have a record of its own. Also
 * returns true for two forms that edit the same item.
 */
export function isSameItem(a: any, b: any): boolean {
  if (toRaw(a) === toRaw(b)) return true
  if (a.editedItemKey) return a.editedItemKey === b.editedItemKey
  // The key consists of type and id. Without a type, an id is unique only within a class.
  const canCompareKeys = !!a.getType?.() || a.constructor === b.constructor
  return canCompareKeys && !!a.getId?.() && a.cacheKey() === b.cacheKey?.()
}

/** Returns the first text that isn't empty, because different responses have different fields for the same text. */
export const firstText = (...texts: unknown[]): string => texts.map(readText).find(text => text) ?? ''
