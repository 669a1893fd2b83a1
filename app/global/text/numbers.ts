import { readText } from '@/global/request/values'
import { getFormatLocale } from './dates'

/** Turns the digits of Arabic, Persian and Japanese keyboards into 0 to 9. */
export const toLatinDigits = (text: string): string =>
  text.replace(/[٠-٩۰-۹０-９]/g, digit => String(digit.charCodeAt(0) & 15))

/**
 * Reads a number as people write it, with comma or point: "12,50" becomes "12.50", "1.250,5" and "1,250.5" become "1250.5".
 * "1.250" becomes "1250", because nobody enters a price with three decimals. Returns an empty text if it's no number.
 */
export function normalizeDecimal(text: string): string {
  const digitsAndSigns = toLatinDigits(text.replace(/[\s'’٬\p{Sc}]/gu, '')).replace('٫', '.')
  // In German and Dutch, "20,-" is a price without cents.
  const plain = digitsAndSigns.replace(/[.,][-–—]+$/, '')
  // "1.250,5" has "1.250" before its last sign, and "5" after it.
  const [, before, lastSign, after = ''] = /^(-?[\d.,]*?)(?:([.,])(\d*))?$/.exec(plain) ?? []
  if (before === undefined || !/\d/.test(before + after)) return ''
  // A number has only one decimal point, so "1.250.000" can only have points between its thousands.
  const isRepeated = !!lastSign && before.includes(lastSign)
  // "1.250" has thousands. "0.250" and "1,250.500" have three decimals.
  const separatesThousands = after.length === 3 && (isRepeated || /^-?[1-9]\d{0,2}$/.test(before))
  if (isRepeated && !separatesThousands) return ''
  const whole = before.replace(/[.,]/g, '')
  if (separatesThousands) return whole + after
  // ",5" becomes "0.5".
  const completed = /\d/.test(whole) ? whole : `${whole}0`
  return after ? `${completed}.${after}` : completed
}

/** Writes a number for a text field, with the decimal point or comma of the app's language. Other texts stay as they are. */
export function localizeDecimalPoint(value: unknown): string {
  const decimalPoint = (0.5).toLocaleString(getFormatLocale()).charAt(1)
  return readText(value).replace(/^(-?\d+)\.(\d+)$/, `$1${decimalPoint}$2`)
}
