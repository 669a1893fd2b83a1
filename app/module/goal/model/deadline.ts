import dayjs from 'dayjs'
import { readDay, formatDay } from '@/global/text/dates'
import type { Sentence } from '@/global/language/language'

/** A day in the digits that were typed for it. The site expects them unchanged, with or without leading zeros. */
export type DayParts = Record<'month' | 'day' | 'year', string | number>

/** Returns a typed day as "3-5-2027". The app keeps due dates in this format, which is also that of its date fields. */
export const joinDayParts = ({ month, day, year }: DayParts): string => [month, day, year].join('-')

/** The site expects due dates in one of these formats, depending on the request. */
export type SiteFormat = 'MM/DD/YYYY' | 'YYYY-MM-DD'

/** Converts a due date for a request, without adding zeros: "3-5-2027" becomes "3/5/2027" or "2027-3-5". */
export const formatForSite = (deadline: string, format: SiteFormat): string =>
  format === 'MM/DD/YYYY' ? deadline.replaceAll('-', '/') : deadline.replace(/^(\d+)-(\d+)-(\d{4})$/, '$3-$1-$2')

/** Returns true for an existing date, such as "2-29-2028". */
export function validDeadline(deadline: string): boolean {
  if (!/^\d{1,2}-\d{1,2}-\d{4}$/.test(deadline)) return false
  const [month = 0, day = 0, year = 0] = deadline.split('-').map(Number)
  if (!month || !day || month > 12 || year < 1000 || year > 3000) return false
  const lastDayOfMonth = new Date(year, month, 0).getDate()
  return day <= lastDayOfMonth
}

/** Returns the error message for a deadline in the past. Today is still allowed. */
export function getTooEarlyError(deadline: string): Sentence | undefined {
  const today = dayjs().format('YYYY-MM-DD')
  const day = readDay(deadline)?.format('YYYY-MM-DD')
  if (day && today > day) return ['Your completion date must be set beyond %s', formatDay(today)]
}

/** The number of calendar days between two dates. A day on which the clocks change counts like any other. */
export function countDays(from: string, to: string): number | undefined {
  const start = readDay(from)
  const end = readDay(to)
  if (start && end) return Math.round(end.diff(start, 'day', true))
}
