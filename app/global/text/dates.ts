import dayjs, { type Dayjs } from 'dayjs'
import { computed } from 'vue'
import { getReactiveNow } from '@/global/device/state'
import { phrases } from '@/global/language/language'
import { readText } from '@/global/request/values'

const { hourCycle = '' } = new Intl.DateTimeFormat(undefined, { hour: 'numeric' }).resolvedOptions()
const has24Hours = ['h23', 'h24'].includes(hourCycle)

/** The format of a time of day, in the date library's tokens. The phone decides between 12 and 24 hours. */
export const CLOCK = has24Hours ? 'HH:mm' : 'h:mm A'

/** Returns the day on which weeks begin in the phone's region: 0 is Sunday. */
export function getFirstDayOfWeek(localeName = new Intl.DateTimeFormat().resolvedOptions().locale): number {
  type Week = { firstDay: number }
  const locale = new Intl.Locale(localeName) as Intl.Locale & { weekInfo?: Week; getWeekInfo?: () => Week }
  // Older phones have the field, newer ones the function. In both, Sunday is 7.
  const week = locale.getWeekInfo?.() ?? locale.weekInfo
  return (week?.firstDay ?? 7) % 7
}

/** Returns the app's language for `toLocaleString`, always with the Gregorian calendar and the digits 0 to 9. */
export function getFormatLocale(): string {
  // Reading this makes Vue format everything again when the language changes.
  void phrases.value
  const [language = 'en'] = Intl.DateTimeFormat.supportedLocalesOf(dayjs.locale())
  return `${language}-u-ca-gregory-nu-latn`
}

/** "12,345" */
export const formatNumber = (value: number): string => value.toLocaleString(getFormatLocale())

/** The phone's time zone. After a flight it changes, and Vue draws all times on the screen again. */
const zone = computed(() => getReactiveNow().getTimezoneOffset())

/** Reads a timestamp. The site sends 0 for something that hasn't happened, which gives an invalid date. */
function readTimestamp(seconds: unknown): Dayjs {
  void zone.value
  return dayjs((parseFloat(readText(seconds)) || NaN) * 1000)
}

/** Turns a timestamp into "Mar 4, 2026", or into another `format` of the date library. Empty if there is no time. */
export function unixFormat(seconds: unknown, format = 'll'): string {
  const date = readTimestamp(seconds)
  return date.isValid() ? date.format(format) : ''
}

/**
 * Returns "Mar 2026" for the timestamp of a day. The timestamp is midnight in the time zone where the day was entered, when it
 * may be another day here. So this adds 13 hours and reads the date in UTC, which is right from Hawaii to New Zealand.
 */
export function formatMonth(seconds: unknown): string {
  const noon = readTimestamp(seconds).add(13, 'hour')
  return noon.isValid()
    ? noon.toDate().toLocaleDateString(getFormatLocale(), { month: 'short', year: 'numeric', timeZone: 'UTC' })
    : ''
}

const YEAR_FIRST = /^(?<year>\d{4})[-/](?<month>\d{1,2})[-/](?<day>\d{1,2})(?!\d)/
const YEAR_LAST = /^(?<month>\d{1,2})[-/](?<day>\d{1,2})[-/](?<year>\d{4})(?!\d)/

/**
 * Reads a day in any format that the forms and the site use, with the year first or last. `new Date(text)` would take
 * some of these texts for the day before.
 */
export function readDay(value: unknown): Dayjs | undefined {
  const text = readText(value)
  const { year, month, day } = (YEAR_FIRST.exec(text) ?? YEAR_LAST.exec(text))?.groups ?? {}
  // "0000-00-00" stands for a missing day.
  if (year === '0000') return undefined
  if (year) {
    const date = dayjs(new Date(Number(year), Number(month) - 1, Number(day)))
    // February 30 would become a day in March.
    const exists = date.month() === Number(month) - 1 && date.date() === Number(day)
    return exists ? date.startOf('day') : undefined
  }
  const hasMonthName = /[a-z]/i.test(text)
  const date = dayjs(hasMonthName ? text : NaN)
  return date.isValid() ? date.startOf('day') : undefined
}

/** "07:45:00", "7:45" and "7:45 am" become "07:45". */
export function readTime(timeOfDay: unknown): string | undefined {
  const [, hour, minute, amOrPm] = /(\d{1,2}):(\d{2})(?::\d{2})?\s*([ap]m)?$/i.exec(readText(timeOfDay)) ?? []
  if (!hour || +hour > 23 || +minute! > 59) return
  let hours = +hour
  // "12 am" is midnight, and "12 pm" is noon.
  if (amOrPm) hours %= 12
  if (amOrPm?.toLowerCase() === 'pm') hours += 12
  return `${String(hours).padStart(2, '0')}:${minute}`
}

/** Returns "2026-03-04 17:05" for a day and a time in any of the forms' formats. Two such texts compare with `<`. */
export const toDateTime = (day: unknown, time: unknown): string =>
  `${readDay(day)?.format('YYYY-MM-DD')} ${readTime(time)}`

/** Turns a day in any format that `readDay` knows into "Mar 4, 2026". Any other text stays as it is. */
export const formatDay = (value: unknown): string => readDay(value)?.format('ll') ?? readText(value)

/** Turns a time of day such as "17:05:00" into "5:05 PM". Any other text stays as it is. */
export function formatTime(timeOfDay: unknown): string {
  const time = readTime(timeOfDay)
  return time ? dayjs(`2000-01-01T${time}`).format(CLOCK) : readText(timeOfDay)
}

export function limitDay(day: Dayjs, min?: Dayjs, max?: Dayjs): Dayjs {
  if (max && day.isAfter(max)) return max
  return min && day.isBefore(min) ? min : day
}
