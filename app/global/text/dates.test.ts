import dayjs from 'dayjs'
import { mockSite } from '../../../site/testing'
import { computed } from 'vue'
import { expect, onTestFinished, test, vi } from 'vitest'
import { setUpDevice } from '@/global/device/state'
import { applyStoredLanguage } from '@/global/session/chosen-language'
import {
  CLOCK,
  getFirstDayOfWeek,
  limitDay,
  readDay,
  readTime,
  formatDay,
  formatMonth,
  formatNumber,
  formatTime,
  unixFormat,
} from './dates'

test.each([
  ['03-07-2025', '2025-03-07'],
  ['3/7/2025', '2025-03-07'],
  ['2025-3-7', '2025-03-07'],
  ['2025-03-07 23:30:00', '2025-03-07'],
  ['Mar 7, 2025', '2025-03-07'],
  ['7 March 2025', '2025-03-07'],
  ['07-04-1925', '1925-07-04'],
  ['02-30-2025', undefined],
  ['2025-13-01', undefined],
  ['0000-00-00', undefined],
  ['0000-00-00T00:00:00', undefined],
  ['soon', undefined],
  ['', undefined],
])('reads the day %j as %j', (text, day) => expect(readDay(text)?.format('YYYY-MM-DD')).toBe(day))

test.each([
  ['2024-12-31', '2025-01-01', '2025-12-31', '2025-01-01'],
  ['2026-01-01', '2025-01-01', '2025-12-31', '2025-12-31'],
  ['2025-12-31', '2025-01-01', '2025-12-31', '2025-12-31'],
  ['1950-05-05', '', '2025-12-31', '1950-05-05'],
])('moves %s into %j to %j', (day, min, max, moved) =>
  expect(limitDay(readDay(day)!, readDay(min), readDay(max)).format('YYYY-MM-DD')).toBe(moved),
)

test.each([
  ['07:45:00', '07:45'],
  ['7:45', '07:45'],
  ['12:05 am', '00:05'],
  ['5:00 PM', '17:00'],
  ['25:00:00', undefined],
  ['', undefined],
])('reads the time %j as %j', (text, time) => expect(readTime(text)).toBe(time))

test.each(['12-30-2026', '2026-12-30', '12/30/2026', 'Dec 30, 2026'])('shows the day %s as all others', day =>
  expect([formatDay(day), formatDay('soon'), formatDay(undefined)]).toEqual(['Dec 30, 2026', 'soon', '']),
)

test('begins weeks as the phone does', () =>
  expect(['en-US', 'en-GB', 'de-DE', 'ar-EG'].map(place => getFirstDayOfWeek(place))).toEqual([0, 1, 1, 6]))

test('shows times with 12 hours or 24, as this machine does', () =>
  expect(['17:05:00', '0:05', 'late'].map(formatTime)).toEqual(
    CLOCK === 'HH:mm' ? ['17:05', '00:05', 'late'] : ['5:05 PM', '12:05 AM', 'late'],
  ))

test.each([-11, -5, 0, 7, 13])('reads the month of a day that was written %i hours ahead of UTC', ahead =>
  expect([formatMonth(Date.UTC(2020, 2, 1, -ahead) / 1000), formatMonth('soon')]).toEqual(['Mar 2020', '']),
)

test.each([
  ['fa', '12,345', 'دسامبر 2026'],
  ['de', '12.345', 'Dez. 2026'],
  ['tlh', '12,345', 'Dec 2026'],
])('writes numbers and months in the language "%s", with the digits and the calendar of all others', async (...row) => {
  const [language, number, month] = row
  mockSite()
  onTestFinished(() => void dayjs.locale('en'))
  localStorage.setItem('lang', language)
  await applyStoredLanguage()
  expect([formatNumber(12345), formatMonth(Date.UTC(2026, 11, 1) / 1000)]).toEqual([number, month])
})

test('tells noon from midnight in Arabic', async () => {
  mockSite()
  onTestFinished(() => void dayjs.locale('en'))
  localStorage.setItem('lang', 'ar')
  await applyStoredLanguage()
  expect(['00:05', '12:05', '13:05'].map(time => dayjs(`2026-12-30T${time}`).format('h:mm A'))).toEqual([
    '12:05 ص',
    '12:05 م',
    '1:05 م',
  ])
})

test('shows the hour of the new place after a flight', () => {
  vi.useFakeTimers()
  onTestFinished(() => void (vi.useRealTimers(), vi.unstubAllEnvs()))
  setUpDevice()
  const shown = computed(() => unixFormat(Date.UTC(2027, 1, 23, 23) / 1000, 'D HH:mm'))
  vi.stubEnv('TZ', 'Pacific/Honolulu')
  expect(shown.value).toBe('23 13:00')
  vi.stubEnv('TZ', 'Asia/Tokyo')
  vi.advanceTimersByTime(60_000)
  expect(shown.value).toBe('24 08:00')
})
