import dayjs from 'dayjs'
import '@/global/language/language' // which teaches the date library its formats

type Seconds = number | string | null | undefined

const read = (seconds: Seconds) => dayjs(parseFloat(String(seconds)) * 1000)

/** "Mar 4, 2026", or another format of the date library; empty for what is no time. */
export function unixFormat(seconds: Seconds, format = 'll'): string {
  const date = read(seconds)
  return date.isValid() ? date.format(format) : ''
}

/** "2 hours"; with false "2 hours ago". */
export function unixFromNow(seconds: Seconds, noSuffix?: boolean): string {
  const date = read(seconds)
  return date.isValid() ? date.fromNow(noSuffix !== false) : ''
}
