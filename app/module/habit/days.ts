import dayjs from 'dayjs'
import { getReactiveNow } from '@/global/device/state'
import { getFormatLocale } from '@/global/text/dates'

/** A day of the calendar. Months count from 1. */
export interface Day {
  day: number
  month: number
  year: number
}

/** The key of a day in the data of the site, such as "5_3_2027" for 5 March. */
export const toDayKey = ({ day, month, year }: Day): string => [day, month, year].join('_')

export function getToday(): Day {
  const now = getReactiveNow()
  return { day: now.getDate(), month: now.getMonth() + 1, year: now.getFullYear() }
}

const DAY = 86_400_000

// In UTC, because there every day has 24 hours.
const toUtcDate = ({ day, month, year }: Day) => new Date(Date.UTC(year, month - 1, day))
const getWeekday = (day: Day) => toUtcDate(day).getUTCDay()

/**
 * The form in which the site expects a day: the weekday (in the field `day`), the week and the year. Weeks begin on
 * Sunday, and the first one contains 1 January.
 */
export function toWeekDate(day: Day) {
  const newYear = { day: 1, month: 1, year: day.year }
  const daysSinceNewYear = (toUtcDate(day).getTime() - toUtcDate(newYear).getTime()) / DAY
  const daysSinceFirstWeekBegan = daysSinceNewYear + getWeekday(newYear)
  return { day: getWeekday(day), week: Math.floor(daysSinceFirstWeekBegan / 7) + 1, year: day.year }
}

/** A month as the number of months since the year 0, so that the next month is always one more, even in January. */
export type MonthsSinceYear0 = number
export const toMonthsSinceYear0 = ({ month, year }: Pick<Day, 'month' | 'year'>): MonthsSinceYear0 =>
  year * 12 + month - 1

export function toCalendarMonth(months: MonthsSinceYear0): { name: string; days: Day[] } {
  const year = Math.floor(months / 12)
  const month = (months % 12) + 1
  // Day 0 of the next month is the last day of this one.
  const length = toUtcDate({ day: 0, month: month + 1, year }).getUTCDate()
  return {
    name: dayjs(new Date(year, month - 1)).format('MMM YYYY'),
    days: Array.from({ length }, (_, i) => ({ day: i + 1, month, year })),
  }
}

/** A place in the calendar of a month. Both numbers count from 0. */
interface Cell {
  column: number
  row: number
}

export function getCellPosition(day: Day): Cell {
  const emptyCells = getWeekday({ ...day, day: 1 })
  return { column: getWeekday(day), row: Math.floor((emptyCells + day.day - 1) / 7) }
}

/**
 * The menu of a day opens below the day's week. In the last week it opens above, so that it stays within the calendar,
 * and also in the fifth, which has at most one week below it. If the member then turns to a month with fewer weeks, the
 * menu moves up to the last one.
 */
export function getDayMenuPlace(day: Day, shownMonth: MonthsSinceYear0): Cell & { isAbove: boolean } {
  const { column, row } = getCellPosition(day)
  const lastDay = toCalendarMonth(shownMonth).days.at(-1)!
  const lastRow = getCellPosition(lastDay).row
  const isFifthWeek = row === 4
  const isLastWeek = row >= lastRow
  return { column, row: Math.min(row, lastRow), isAbove: isFifthWeek || isLastWeek }
}

/** The initials of the weekdays, for the top of a calendar. Sunday comes first. */
export const getWeekdayInitials = (): string[] =>
  Array.from({ length: 7 }, (_, i) => {
    // 1 January 2023 was a Sunday.
    const day = new Date(2023, 0, i + 1)
    return day.toLocaleDateString(getFormatLocale(), { weekday: 'narrow' })
  })
