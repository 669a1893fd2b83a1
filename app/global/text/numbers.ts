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
  const plain = toLatinDigits(text.replace(/[\s'’٬\p{Sc}]/gu, '')).replace('٫', '.')
  const [, before, sign, after = ''] = /^(-?[\d.,]*?)(?:([.,])(\d*))?$/.exec(plain) ?? []
  if (before === undefined || !/\d/.test(before + after)) return ''
  const isRepeated = !!sign && before.includes(sign)
  const isThousands = after.length === 3 && (isRepeated || /^-?[1-9]\d{0,2}$/.test(before))
  if (isRepeated && !isThousands) return ''
  const whole = before.replace(/[.,]/g, '')
  if (isThousands) return whole + after
  return (/\d/.test(whole) ? whole : `${whole}0`) + (after && `.${after}`)
}

/** Writes a number for a text field, with the decimal point or comma of the app's language. Other texts stay as they are. */
export const formatDecimal = (value: unknown): string =>
  readText(value).replace(/^(-?\d+)\.(\d+)$/, `$1${(0.5).toLocaleString(getFormatLocale()).charAt(1)}$2`)
