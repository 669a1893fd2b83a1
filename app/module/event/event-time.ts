import dayjs from 'dayjs'
import utc from 'dayjs/plugin/utc'
import '@/global/language/language' // which teaches the date library its formats
import { readText } from '@/global/request/values'

dayjs.extend(utc)

/**
 * Formats a time in the event's own timezone, not in the phone's. The site sends the `offset` of that timezone from UTC
 * either in hours or in minutes. Numbers below 16 are hours.
 */
export function formatEventTime(seconds: unknown, offset: unknown, format = 'lll'): string {
  const time = parseFloat(readText(seconds))
  if (!time) return ''
  const ahead = parseFloat(readText(offset)) || 0
  const minutes = Math.abs(ahead) < 16 ? ahead * 60 : ahead
  // The time itself is moved by the offset, so that formatting it as UTC shows the event's local time.
  const date = dayjs.utc((time + minutes * 60) * 1000)
  return date.isValid() ? date.format(format) : ''
}
