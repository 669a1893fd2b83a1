import dayjs from 'dayjs'
import { readDay, showDay } from '@/global/text/dates'
import type { Sentence } from '@/global/language/language'

/** True for a day that exists, written as month, day and year: "2/29/2028". */
export function validDeadline(text: string): boolean {
  const [month, day, year] = /^(\d{1,2})\/(\d{1,2})\/(\d{4})$/.exec(text)?.slice(1).map(Number) ?? []
  if (!month || !day || !year || month > 12 || year < 1000 || year > 3000) return false
  return day <= new Date(year, month, 0).getDate()
}

/** The message for a deadline in the past. Today isn't past yet. */
export function findPastDay(deadline: string): Sentence | undefined {
  const today = dayjs().format('YYYY-MM-DD')
  const day = readDay(deadline)?.format('YYYY-MM-DD')
  if (day && today > day) return ['Your completion date must be set beyond %s', showDay(today)]
}

/** Calendar days from one day to the other: a day on which the clocks change counts like any other. */
export function countDays(from: string, to: string): number | undefined {
  const [start, end] = [from, to].map(text => readDay(text))
  if (start && end) return Math.round(end.diff(start, 'day', true))
}
