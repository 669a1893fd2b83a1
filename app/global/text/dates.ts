import dayjs, { type Dayjs } from 'dayjs'
import { computed } from 'vue'
import { getNow } from '@/global/device/state'
import { phrases } from '@/global/language/language'
import { readText } from '@/global/request/values'

const { hourCycle } = new Intl.DateTimeFormat(undefined, { hour: 'numeric' }).resolvedOptions()

/** The format of a time of day, in the date library's tokens. The phone decides between 12 and 24 hours. */
export const CLOCK = hourCycle?.startsWith('h2') ? 'HH:mm' : 'h:mm A'

/** On which day weeks begin where the phone is from: 0 is Sunday. */
export function getWeekStart(place = new Intl.DateTimeFormat().resolvedOptions().locale): number {
  type Week = { firstDay: number }
  const locale = new Intl.Locale(place) as Intl.Locale & { weekInfo?: Week; getWeekInfo?: () => Week }
  // Older phones have the field, newer ones the function.
  return ((locale.getWeekInfo?.() ?? locale.weekInfo)?.firstDay ?? 7) % 7
}

/** The app's language for the browser's own formats, with the calendar and the digits of all other dates here. */
export function getLocale(): string {
  // What is drawn with it changes with the language.
  void phrases.value
  const [language = 'en'] = Intl.DateTimeFormat.supportedLocalesOf(dayjs.locale())
  return `${language}-u-ca-gregory-nu-latn`
}

/** "12,345" */
export const showNumber = (value: number): string => value.toLocaleString(getLocale())

/** After a flight, what is on the screen is drawn again with the hours of the new place. */
const zone = computed(() => getNow().getTimezoneOffset())

/** For something that hasn't happened the site sends 0, which isn't a time. */
function read(seconds: unknown): Dayjs {
  void zone.value
  return dayjs((parseFloat(readText(seconds)) || NaN) * 1000)
}

/** "Mar 4, 2026", or another format of the date library. Empty if there is no time. */
export function unixFormat(seconds: unknown, format = 'll'): string {
  const date = read(seconds)
  return date.isValid() ? date.format(format) : ''
}

/**
 * "Mar 2026", for a time that stands for a day: it's midnight where that was written, which is the day before in the
 * west of it. Shortly after noon there, UTC has the same day, also in New Zealand's summer.
 */
export function showMonth(seconds: unknown): string {
  const noon = read(seconds).add(13, 'hour')
  return noon.isValid()
    ? noon.toDate().toLocaleDateString(getLocale(), { month: 'short', year: 'numeric', timeZone: 'UTC' })
    : ''
}

/**
 * Reads a day as the forms and the site write it, with the year first or last. The browser's own function can't do
 * this: it would take some of these texts for the day before.
 */
export function readDay(value: unknown): Dayjs | undefined {
  const text = readText(value)
  const parts = /^(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?!\d)/.exec(text)?.slice(1).map(Number)
  const turned = /^(\d{1,2})[-/](\d{1,2})[-/](\d{4})(?!\d)/.exec(text)?.slice(1).map(Number)
  const [year, month, day] = parts ?? (turned ? [turned[2], turned[0], turned[1]] : [])
  // The last case is a text with the month as a word, "Mar 5, 2024".
  const read = year ? dayjs(new Date(year, month! - 1, day)) : dayjs(/[a-z]/i.test(text) ? text : NaN)
  return read.isValid() && (!year || (read.month() === month! - 1 && read.date() === day))
    ? read.startOf('day')
    : undefined
}

/** "07:45:00", "7:45" and "7:45 am" become "07:45". */
export function readTime(value: unknown): string | undefined {
  const [, hour, minute, half] = /(\d{1,2}):(\d{2})(?::\d{2})?\s*([ap]m)?$/i.exec(readText(value)) ?? []
  if (!hour || +hour > 23 || +minute! > 59) return
  const hours = half ? (+hour % 12) + (half.toLowerCase() === 'pm' ? 12 : 0) : +hour
  return `${String(hours).padStart(2, '0')}:${minute}`
}

/** "2026-03-04 17:05". Two of them compare as the times that they stand for, whichever way a form has written these. */
export const toMoment = (day: unknown, time: unknown): string =>
  `${readDay(day)?.format('YYYY-MM-DD')} ${readTime(time)}`

/** Turns a day in any of these forms into "Mar 4, 2026". Any other text stays as it is. */
export const showDay = (value: unknown): string => readDay(value)?.format('ll') ?? readText(value)

/** The same for a time of day: "17:05:00" becomes "5:05 PM". */
export function showTime(value: unknown): string {
  const time = readTime(value)
  return time ? dayjs(`2000-01-01T${time}`).format(CLOCK) : readText(value)
}

export function limitDay(day: Dayjs, min?: Dayjs, max?: Dayjs): Dayjs {
  if (max && day.isAfter(max)) return max
  return min && day.isBefore(min) ? min : day
}
