import { afterEach, expect, it, vi } from 'vitest'
import { guessTimeZone } from './timezone'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

it.each([
  ['America/Los_Angeles', 'US/Pacific'],
  ['America/Denver', 'US/Mountain'],
  ['America/St_Johns', 'Canada/Newfoundland'],
  ['Europe/London', 'Europe/London'],
  ['Europe/Berlin', 'Europe/Berlin'],
  ['Asia/Kolkata', 'Asia/Calcutta'],
  ['Asia/Yangon', 'Indian/Cocos'],
  ['Australia/Sydney', 'Australia/Sydney'],
  ['Pacific/Auckland', 'Pacific/Auckland'],
  // The site has no zone for Tonga, so the nearest one is taken, and not just the first of the list.
  ['Pacific/Tongatapu', 'Pacific/Auckland'],
])('takes a phone in %s for %s in winter and in summer', (place, key) => {
  vi.stubEnv('TZ', place)
  for (const day of ['2026-01-15', '2026-07-15']) {
    vi.setSystemTime(day)
    expect(guessTimeZone()).toBe(key)
  }
})
