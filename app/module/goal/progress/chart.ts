import type { Dayjs } from 'dayjs'
import { readList } from '@/global/request/values'
import { readDay, showNumber } from '@/global/text/dates'

/** What the site knows of the progress of a member's goals, or a team's. Shares of the whole are fractions. */
export interface ProgressLog {
  aData?: unknown
  aBaseLine?: unknown
  /** The change since last week. */
  compare?: unknown
}

/** A place in the field of the chart, in percent from its upper left corner. */
export interface ChartPlace {
  x: number
  y: number
}

export interface Chart {
  baseline: ChartPlace[]
  progress: ChartPlace[]
  /** The first day of each month that has room for its name. */
  months: { x: number; label: string }[]
}

const MOST_MONTHS = 5

const readNumber = (value: unknown) => parseFloat(String(value))

const readPoints = (rows: unknown) =>
  readList(rows).flatMap(({ date, value }) => {
    const day = readDay(String(date))
    const share = readNumber(value)
    return day && !isNaN(share) ? [{ day, share }] : []
  })

/** The baseline's first and last day are the ends of the chart. Nothing where it has no two days. */
export function layOut({ aData, aBaseLine }: ProgressLog): Chart | undefined {
  const line = readPoints(aBaseLine)
  const [start, end] = [line[0]?.day, line.at(-1)?.day]
  if (!start || !end?.isAfter(start)) return

  const across = (day: Dayjs) => (100 * day.diff(start)) / end.diff(start)
  const place = ({ day, share }: { day: Dayjs; share: number }) => ({ x: across(day), y: 100 - 100 * share })

  const months = []
  let month = start.startOf('month')
  if (month.isBefore(start)) month = month.add(1, 'month')
  for (; !month.isAfter(end); month = month.add(1, 'month')) {
    months.push({ x: across(month), label: month.format('MM/YY') })
  }
  return {
    baseline: line.map(place),
    progress: readPoints(aData).map(place),
    months: months.length > MOST_MONTHS ? [months[0]!, months[months.length >> 1]!, months.at(-1)!] : months,
  }
}

/** "+ (25 %)"; a decline shows no figure. */
export function showChange(compare: unknown): string {
  const change = readNumber(compare)
  if (!(change >= 0)) return ''
  const percent = Math.round(change * 1000) / 10
  return percent ? `+ (${showNumber(percent)} %)` : '0%'
}
