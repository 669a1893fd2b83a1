import { readText } from '@/global/request/values'
import { getLocale } from './dates'

/** Arabic, Persian and Japanese keyboards have digits of their own. */
export const toLatin = (text: string): string =>
  text.replace(/[٠-٩۰-۹０-９]/g, digit => String(digit.charCodeAt(0) & 15)).replace('٫', '.')

/**
 * Reads a number as somebody writes it, with comma or point: "12,50" becomes "12.50", "1.250,5" and "1,250.5" become
 * "1250.5". Three digits behind a single sign are thousands: nobody asks for a price like "1.250" otherwise. Empty if it's
 * no number.
 */
export function readDecimal(text: string): string {
  const plain = toLatin(text.replace(/[\s'’٬\p{Sc}]/gu, ''))
  const [, before, sign, after = ''] = /^(-?[\d.,]*?)(?:([.,])(\d*))?$/.exec(plain) ?? []
  if (before === undefined || !/\d/.test(before + after)) return ''
  const isRepeated = !!sign && before.includes(sign)
  const isThousands = after.length === 3 && (isRepeated || /^-?[1-9]\d{0,2}$/.test(before))
  if (isRepeated && !isThousands) return ''
  const whole = before.replace(/[.,]/g, '')
  if (isThousands) return whole + after
  return (/\d/.test(whole) ? whole : `${whole}0`) + (after && `.${after}`)
}

/** A number for a field, with the fraction's sign of the app's language. Any other text stays as it is. */
export const writeDecimal = (value: unknown): string =>
  readText(value).replace(/^(-?\d+)\.(\d+)$/, `$1${(0.5).toLocaleString(getLocale()).charAt(1)}$2`)
