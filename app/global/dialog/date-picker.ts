import dayjs, { type Dayjs } from 'dayjs'
import { limitDay, readDay, readTime } from '@/global/text/dates'
import { openModal } from './overlay'

interface PickOptions {
  /** The selected date or time. If this is empty or can't be parsed, the current date or time is selected. */
  value?: string
  title?: string
  /** The format of the returned text, in Day.js tokens. */
  format?: string
  /** Adds a button "Clear", which returns an empty text. */
  canClear?: boolean
}

/**
 * Lets the member pick a date between `min` and `max`. Returns it as "MM-DD-YYYY", or undefined if they cancel.
 *
 *     const date = await pickDate({ value: form.start_date, min: '2025-01-01' })
 *     if (date) form.start_date = date
 */
export async function pickDate(options: PickOptions & { min?: string; max?: string }): Promise<string | undefined> {
  const min = readDay(options.min)
  const max = readDay(options.max)
  const picked = await openPicker('date', options, {
    value: toIsoDay(limitDay(readDay(options.value) ?? dayjs(), min, max)),
    // By default, Ionic offers no date after the current year.
    min: toIsoDay(min ?? dayjs('1900-01-01')),
    max: toIsoDay(max ?? dayjs().add(100, 'year').endOf('year')),
  })
  return picked && limitDay(readDay(picked)!, min, max).format(options.format ?? 'MM-DD-YYYY')
}

/** Lets the member pick a time of day. Returns it as "HH:mm:00", or undefined if they cancel. */
export async function pickTime(options: PickOptions): Promise<string | undefined> {
  const picked = await openPicker('time', options, { value: readTime(options.value) ?? dayjs().format('HH:mm') })
  return picked && dayjs(`2000-01-01T${readTime(picked)}`).format(options.format ?? 'HH:mm:00')
}

const openPicker = (
  kind: 'date' | 'time',
  { title, canClear }: PickOptions,
  limits: { value: string; min?: string; max?: string },
) => openModal(() => import('@/global/ui/kit/date-sheet.vue'), { kind, title, canClear, ...limits }, 'sheet')

const toIsoDay = (day: Dayjs) => day.format('YYYY-MM-DD')
