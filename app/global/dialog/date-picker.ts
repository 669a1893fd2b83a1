import dayjs, { type Dayjs } from 'dayjs'
import { limitDay, readDay, readTime } from '@/global/text/dates'
import { openModal } from './overlay'

interface PickOptions {
  /** The picker opens with it. Empty or unreadable, it means now. */
  value?: string
  title?: string
  /** That of the answer, in the date library's tokens. */
  format?: string
  /** There is a button "Clear", which answers an empty text. */
  canClear?: boolean
}

/**
 * Asks for a day and answers it as "MM-DD-YYYY", or nothing if the member has cancelled. `min` and `max` are days, too.
 *
 *     const date = await pickDate({ value: form.start_date, min: '2025-01-01' })
 *     if (date) form.start_date = date
 */
export async function pickDate(options: PickOptions & { min?: string; max?: string }) {
  const min = readDay(options.min)
  const max = readDay(options.max)
  const picked = await openPicker('date', options, {
    value: toIsoDay(limitDay(readDay(options.value) ?? dayjs(), min, max)),
    // Without limits the kit offers no day after the current year.
    min: toIsoDay(min ?? dayjs('1900-01-01')),
    max: toIsoDay(max ?? dayjs().add(100, 'year').endOf('year')),
  })
  return picked && limitDay(readDay(picked)!, min, max).format(options.format ?? 'MM-DD-YYYY')
}

/** Asks for a time of day and answers it as "HH:mm:00", or nothing if the member has cancelled. */
export async function pickTime(options: PickOptions) {
  const picked = await openPicker('time', options, { value: readTime(options.value) ?? dayjs().format('HH:mm') })
  return picked && dayjs(`2000-01-01T${readTime(picked)}`).format(options.format ?? 'HH:mm:00')
}

const openPicker = (
  kind: 'date' | 'time',
  { title, canClear }: PickOptions,
  limits: { value: string; min?: string; max?: string },
) => openModal(() => import('@/global/ui/kit/date-sheet.vue'), { kind, title, canClear, ...limits }, 'sheet')

const toIsoDay = (day: Dayjs) => day.format('YYYY-MM-DD')
