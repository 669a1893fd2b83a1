// The site sends the same value in several forms. Screens don't see that: they read values with these functions.

export type Id = number | string | undefined
/** True, 1 or "1" for yes. */
export type Flag = boolean | number | string | null | undefined
/** A number if a member has named a goal "10"; `false` or `null` if there is no text. */
export type Text = string | number | boolean | null | undefined
export type Count = number | string | null | undefined

export const isSet = (flag: unknown): boolean => !!flag && flag !== '0'

export const readText = (text: unknown): string =>
  typeof text === 'string' || typeof text === 'number' ? String(text) : ''

export const readInteger = (value: unknown): number => parseInt(String(value), 10) || 0

/**
 * An empty list may come as `false` or `null`, one from which the site has removed a row as an object whose fields are
 * numbers, and a row as `null`: that one is left out.
 */
export const readList = <T extends object = Record<string, any>>(list: unknown): T[] => readRows<T>(list) ?? []

/** The same for an answer that must be a list: answers nothing for anything else. */
export function readRows<T extends object = Record<string, any>>(list: unknown): T[] | undefined {
  if (!list) return []
  const isList = typeof list === 'object' && (Array.isArray(list) || Object.keys(list).every(key => /^\d+$/.test(key)))
  return isList ? Object.values(list).filter(row => row !== null && typeof row === 'object') : undefined
}

/** A list of texts comes in the same forms. Empty ones are left out. */
export const readTexts = (list: unknown): string[] =>
  Object.values((typeof list === 'object' && list) || [])
    .map(readText)
    .filter(text => text)

/** 7 and "7" are the same id. */
export const isSameId = (a: unknown, b: unknown): boolean => String(a) === String(b)

/** The first text that isn't empty. Different replies have different fields for the same text. */
export const firstText = (...texts: unknown[]): string => texts.map(readText).find(text => text) ?? ''
