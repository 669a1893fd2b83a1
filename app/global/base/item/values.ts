// The site is loose with its values: they are read here, and nowhere else.

export type Id = number | string | undefined
/** Comes as true, 1 or "1". */
export type Flag = boolean | number | string | null | undefined
/** Comes as a number where somebody called a goal "10", and as `false` or `null` where there is none. */
export type Text = string | number | boolean | null | undefined
export type Count = number | string | null | undefined

export const isSet = (flag: unknown): boolean => !!flag && flag !== '0'

export const readText = (text: unknown): string =>
  typeof text === 'string' || typeof text === 'number' ? String(text) : ''

export const whole = (value: unknown): number => parseInt(String(value), 10) || 0

/** Lists come as `false` or `null` when they are empty; a row that is none is left out. */
export const readList = <T extends object = Record<string, any>>(list: unknown): T[] =>
  Array.isArray(list) ? list.filter(row => row !== null && typeof row === 'object') : []

/** Ids compare equal when a number equals its text. */
export const isSameId = (a: unknown, b: unknown): boolean => String(a) === String(b)

/** The first text that isn't empty, of the names that one thing has in different replies. */
export const firstText = (...texts: unknown[]): string => texts.map(readText).find(text => text) ?? ''
