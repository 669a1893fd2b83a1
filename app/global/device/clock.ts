/**
 * Whether `time` is less than `maxAge` milliseconds ago. Returns false for a time in the future, because the phone's
 * clock was set back since then, and nobody knows how long ago it was.
 */
export function isRecent(time: number, maxAge: number): boolean {
  const age = Date.now() - time
  return age >= 0 && age < maxAge
}
