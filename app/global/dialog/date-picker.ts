import dayjs, { type Dayjs } from 'dayjs'
import { readText } from '@/global/text/markup'
import { openModal } from './overlay'

interface PickOptions {
  /** What the picker opens on; an empty or unreadable one means now. */
  value?: string
  title?: string
  /** How the answer is written, in the date library's tokens. */
  format?: string
  /** Offers a button that answers an empty text. */
  canClear?: boolean
}

/**
 * Asks for a day and answers it as "MM-DD-YYYY", or nothing when the picker was left. The limits are days too.
 *
 *     const date = await pickDate({ value: form.start_date, min: '2025-01-01' })
 *     if (date) form.start_date = date
 */
export async function pickDate(options: PickOptions & { min?: string; max?: string } = {}) {
  const min = readDay(options.min)
  const max = readDay(options.max)
  const picked = await openPicker('date', options, {
    value: toIsoDay(limitDay(readDay(options.value) ?? dayjs(), min, max)),
    // Without limits the kit ends with the current year.
    min: toIsoDay(min ?? dayjs('1900-01-01')),
    max: toIsoDay(max ?? dayjs().add(100, 'year').endOf('year')),
  })
  return picked && limitDay(readDay(picked)!, min, max).format(options.format ?? 'MM-DD-YYYY')
}

/** Asks for a time of day and answers it as "HH:mm:00", or nothing when the picker was left. */
export async function pickTime(options: PickOptions = {}) {
  const picked = await openPicker('time', options, { value: readTime(options.value) ?? dayjs().format('HH:mm') })
  return picked && dayjs(`2000-01-01T${readTime(picked)}`).format(options.format ?? 'HH:mm:00')
}

const openPicker = (
  kind: 'date' | 'time',
  { title, canClear }: PickOptions,
  limits: { value: string; min?: string; max?: string },
) => openModal(() => import('@/global/ui/kit/date-sheet.vue'), { kind, title, canClear, ...limits }, 'sheet')

const toIsoDay = (day: Dayjs) => day.format('YYYY-MM-DD')

/**
 * Reads a day the way the forms and the site write it, with the year first or last. Browsers disagree on such texts,
 * and take some of them for the day before.
 */
export function readDay(value: unknown): Dayjs | undefined {
  const text = readText(value)
  const parts = /^(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?!\d)/.exec(text)?.slice(1).map(Number)
  const turned = /^(\d{1,2})[-/](\d{1,2})[-/](\d{4})(?!\d)/.exec(text)?.slice(1).map(Number)
  const [year, month, day] = parts ?? (turned ? [turned[2], turned[0], turned[1]] : [])
  // Words for the month, as in "Mar 5, 2024".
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

export function limitDay(day: Dayjs, min?: Dayjs, max?: Dayjs): Dayjs {
  if (max && day.isAfter(max)) return max
  return min && day.isBefore(min) ? min : day
}
