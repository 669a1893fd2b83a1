import type { Dayjs } from 'dayjs'
import { readList } from '@/global/request/values'
import { readDay, formatNumber } from '@/global/text/dates'

/** The progress of a member's or a team's goals, as the site sends it. Its numbers are fractions, so 0.25 is 25 %. */
export interface ProgressLog {
  /** The points of the progress, and of the baseline that it's compared with. Each has a `date` and a `value`. */
  aData?: unknown
  aBaseLine?: unknown
  /** The change since last week. */
  compare?: unknown
}

/** A point in the chart, in percent from the upper left corner. */
export interface ChartPlace {
  x: number
  y: number
}

export interface Chart {
  baseline: ChartPlace[]
  progress: ChartPlace[]
  /** The labels of the months, each at the first day of its month. Of many months, only three have a label. */
  months: { x: number; label: string }[]
}

const MOST_MONTH_LABELS = 5

const readNumber = (value: unknown) => parseFloat(String(value))

const readValidPoints = (rows: unknown) =>
  readList(rows).flatMap(({ date, value }) => {
    const day = readDay(String(date))
    const share = readNumber(value)
    return day && !isNaN(share) ? [{ day, share }] : []
  })

/** Returns the first day of each month that begins between two days. */
function listMonthStarts(start: Dayjs, end: Dayjs): Dayjs[] {
  const months: Dayjs[] = []
  let month = start.startOf('month')
  if (month.isBefore(start)) month = month.add(1, 'month')
  while (!month.isAfter(end)) {
    months.push(month)
    month = month.add(1, 'month')
  }
  return months
}

/** Spans from the first to the last day of the baseline. Undefined if the baseline has fewer than two days. */
export function layOutChart({ aData, aBaseLine }: ProgressLog): Chart | undefined {
  const baseline = readValidPoints(aBaseLine)
  const start = baseline[0]?.day
  const end = baseline.at(-1)?.day
  if (!start || !end?.isAfter(start)) return

  const getX = (day: Dayjs) => (100 * day.diff(start)) / end.diff(start)
  const toPlace = ({ day, share }: { day: Dayjs; share: number }) => ({ x: getX(day), y: 100 - 100 * share })

  const months = listMonthStarts(start, end)
  const hasManyMonths = months.length > MOST_MONTH_LABELS
  const middleMonth = Math.floor(months.length / 2)
  const labelledMonths = hasManyMonths ? [months[0]!, months[middleMonth]!, months.at(-1)!] : months
  return {
    baseline: baseline.map(toPlace),
    progress: readValidPoints(aData).map(toPlace),
    months: labelledMonths.map(month => ({ x: getX(month), label: month.format('MM/YY') })),
  }
}

export const NO_CHANGE = '0%'

/** The text for a change, such as "+ (25 %)". Empty for a decline. */
export function formatIncrease(compare: unknown): string {
  const change = readNumber(compare)
  if (isNaN(change) || change < 0) return ''
  // With one decimal place.
  const percent = Math.round(change * 1000) / 10
  return percent ? `+ (${formatNumber(percent)} %)` : NO_CHANGE
}
