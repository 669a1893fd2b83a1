import { expect, it, onTestFinished, vi } from 'vitest'
import { EventItem } from './event'

/** The night in which the clocks of Lisbon, where this phone is, skip the hour from one to two. */
const skipped = Date.UTC(2027, 2, 28, 1) / 1000
const firstOfMonth = Date.UTC(2027, 2, 1) / 1000

it.each([
  [firstOfMonth, 7, 'Mon Mar 1, 07:00 AM'],
  [firstOfMonth, '7', 'Mon Mar 1, 07:00 AM'],
  [firstOfMonth, -5, 'Sun Feb 28, 07:00 PM'],
  [firstOfMonth, 330, 'Mon Mar 1, 05:30 AM'],
  [firstOfMonth, '5.5', 'Mon Mar 1, 05:30 AM'],
  [firstOfMonth, 15, 'Mon Mar 1, 03:00 PM'],
  [firstOfMonth, 16, 'Mon Mar 1, 12:16 AM'],
  [firstOfMonth, -16, 'Sun Feb 28, 11:44 PM'],
  [firstOfMonth, undefined, 'Mon Mar 1, 12:00 AM'],
  [String(firstOfMonth), '', 'Mon Mar 1, 12:00 AM'],
  [skipped, 0, 'Sun Mar 28, 01:00 AM'],
  [skipped, 1, 'Sun Mar 28, 02:00 AM'],
  [0, 7, ''],
  [1e21, 7, ''],
])('shows %s at the offset %j', (iStartTime, sUserTimezone, shown) => {
  vi.stubEnv('TZ', 'Europe/Lisbon')
  onTestFinished(() => void vi.unstubAllEnvs())
  expect(EventItem.from({ iStartTime, sUserTimezone }).getStartTimeFormatted('ddd MMM D, hh:mm A')).toBe(shown)
})

it("has the same feed and photos, whichever of the site's event modules it is from", () => {
  const event = EventItem.from({ iEventId: 7, sModelType: 'vtevent' })
  expect(event.getReference()).toEqual({ iItemId: 7, sItemType: 'event' })
})
