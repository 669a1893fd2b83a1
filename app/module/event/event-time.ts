import dayjs from 'dayjs'
import utc from 'dayjs/plugin/utc'
import '@/global/language/language' // which teaches the date library its formats
import { readText } from '@/global/request/values'

dayjs.extend(utc)

/**
 * A time as the clocks at the event show it, wherever the phone is. The site writes how far they are ahead of UTC in hours,
 * or from 16 on in minutes.
 */
export function formatEventTime(seconds: unknown, offset: unknown, format = 'lll'): string {
  const time = parseFloat(readText(seconds))
  if (!time) return ''
  const ahead = parseFloat(readText(offset)) || 0
  const minutes = Math.abs(ahead) < 16 ? ahead * 60 : ahead
  // The date library's own offsets know neither texts nor halves.
  const date = dayjs.utc((time + minutes * 60) * 1000)
  return date.isValid() ? date.format(format) : ''
}
