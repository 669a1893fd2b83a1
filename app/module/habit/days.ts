import dayjs from 'dayjs'
import { getNow } from '@/global/device/state'
import { getLocale } from '@/global/text/dates'

/** A day of the calendar. Months count from 1. */
export interface Day {
  day: number
  month: number
  year: number
}

/** "5_3_2027", as the site writes it. */
export const toKey = ({ day, month, year }: Day): string => [day, month, year].join('_')

export function getToday(): Day {
  const now = getNow()
  return { day: now.getDate(), month: now.getMonth() + 1, year: now.getFullYear() }
}

const DAY = 86_400_000

// In UTC every day has 24 hours.
const read = ({ day, month, year }: Day) => new Date(Date.UTC(year, month - 1, day))
const getWeekday = (day: Day) => read(day).getUTCDay()

/**
 * The weekday, the week and the year by which the site knows a day. Weeks begin on Sunday; the first one has 1 January,
 * and the last may be cut short by the next year.
 */
export function toSiteWeek(day: Day) {
  const newYear = { day: 1, month: 1, year: day.year }
  const passed = (read(day).getTime() - read(newYear).getTime()) / DAY
  return { day: getWeekday(day), week: Math.floor((passed + getWeekday(newYear)) / 7) + 1, year: day.year }
}

/** The number of a day's month since the year 0: the next month is one more. */
export const toMonth = ({ month, year }: Pick<Day, 'month' | 'year'>): number => year * 12 + month - 1

export function getMonth(number: number) {
  const year = Math.floor(number / 12)
  const month = (number % 12) + 1
  const length = read({ day: 0, month: month + 1, year }).getUTCDate()
  return {
    name: dayjs(new Date(year, month - 1)).format('MMM YYYY'),
    days: Array.from({ length }, (_, i): Day => ({ day: i + 1, month, year })),
  }
}

/** Where a day stands in its month, both counted from 0. */
export function getPlace(day: Day): { column: number; row: number } {
  const blanks = getWeekday({ ...day, day: 1 })
  return { column: getWeekday(day), row: Math.floor((blanks + day.day - 1) / 7) }
}

/**
 * Where the menu of a day opens: below its week, but above the fifth and the last. The member may have turned to another
 * month meanwhile, which has fewer weeks.
 */
export function getMenuPlace(day: Day, shownMonth: number): { column: number; row: number; isAbove: boolean } {
  const { column, row } = getPlace(day)
  const last = getPlace(getMonth(shownMonth).days.at(-1)!).row
  return { column, row: Math.min(row, last), isAbove: row === 4 || row >= last }
}

/** The letters above a calendar, from Sunday on. */
export const getWeekdays = (): string[] =>
  Array.from({ length: 7 }, (_, i) => new Date(2023, 0, i + 1).toLocaleDateString(getLocale(), { weekday: 'narrow' }))
