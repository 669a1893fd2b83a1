import dayjs from 'dayjs'
import '@/global/language/language' // which teaches the date library its formats
import { readText } from './markup'

const read = (seconds: unknown) => dayjs(parseFloat(readText(seconds)) * 1000)

/** "Mar 4, 2026", or another format of the date library; empty for what is no time. */
export function unixFormat(seconds: unknown, format = 'll'): string {
  const date = read(seconds)
  return date.isValid() ? date.format(format) : ''
}

/** "2 hours"; with false "2 hours ago". */
export function unixFromNow(seconds: unknown, noSuffix?: boolean): string {
  const date = read(seconds)
  return date.isValid() ? date.fromNow(noSuffix !== false) : ''
}
