/**
 * Whether this time lies within the last so many milliseconds. One that is still to come doesn't: the phone's clock was
 * set back since, and nobody knows how long ago it was.
 */
export function isRecent(time: number, period: number): boolean {
  const age = Date.now() - time
  return age >= 0 && age < period
}
