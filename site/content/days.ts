/** The current time in seconds, the unit of all times on the site. */
export const now = () => Math.floor(Date.now() / 1000)
/** The time of this many days ago, in seconds. */
export const daysAgo = (days: number) => now() - days * 86_400

export const toIsoDay = (date: Date) =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(part => String(part).padStart(2, '0')).join('-')

/** Returns the date in this many days, such as "2027-03-05". A negative number returns a date in the past. */
export function dayFromNow(days: number): string {
  const date = new Date()
  date.setDate(date.getDate() + days)
  return toIsoDay(date)
}

/** Parses a date from a form, such as "2027-3-5" or "03/05/2027". */
export const parseDay = (text: string): Date => {
  const [year, month, day] = /^\d{4}-/.test(text) ? text.split('-') : text.replace(/(.+)\/(\d{4})/, '$2/$1').split('/')
  return new Date(Number(year), Number(month) - 1, Number(day))
}

/** Converts a date and a time from a form to seconds. Both "2027-03-05" and "03-05-2027" are 5 March. */
export function toTimestamp(day: string, time: string): number {
  const date = parseDay(day.replace(/^(\d\d)-(\d\d)-(\d{4})$/, '$3-$1-$2'))
  const [hours, minutes] = time.split(':').map(Number)
  return date.setHours(hours!, minutes) / 1000
}

/** Converts "2027-03-05" to "Mar 5, 2027". */
export const formatDay = (day: string): string =>
  day && parseDay(day).toLocaleDateString('en-US', { month: 'short', day: 'numeric', year: 'numeric' })
