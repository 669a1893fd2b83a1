import dayjs from 'dayjs'
import { readDay, formatDay } from '@/global/text/dates'
import type { Sentence } from '@/global/language/language'

/** Returns true for an existing date in the form month/day/year, such as "2/29/2028". */
export function validDeadline(text: string): boolean {
  if (!/^\d{1,2}\/\d{1,2}\/\d{4}$/.test(text)) return false
  const [month = 0, day = 0, year = 0] = text.split('/').map(Number)
  if (!month || !day || month > 12 || year < 1000 || year > 3000) return false
  const lastDayOfMonth = new Date(year, month, 0).getDate()
  return day <= lastDayOfMonth
}

/** Returns the error message for a deadline in the past. Today is still allowed. */
export function getDeadlineError(deadline: string): Sentence | undefined {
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
