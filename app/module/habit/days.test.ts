import { expect, it, vi } from 'vitest'
import { getDayMenuPlace, toCalendarMonth, getCellPosition, toMonthsSinceYear0, toWeekDate } from './days'

it.each([
  ['2024-01-01', 1, 1],
  ['2024-01-06', 6, 1],
  ['2024-01-07', 0, 2],
  // Between two clock changes, and on the day of one.
  ['2024-06-15', 6, 24],
  ['2024-04-07', 0, 15],
  ['2024-12-31', 2, 53],
  ['2025-01-01', 3, 1],
  ['2022-01-01', 6, 1],
  ['2022-01-02', 0, 2],
  ['2028-12-31', 0, 54],
])('%s is day %i of week %i', (date, day, week) => {
  const [year, month, number] = date.split('-').map(Number) as [number, number, number]
  vi.stubEnv('TZ', 'Australia/Sydney')
  expect(toWeekDate({ day: number, month, year })).toEqual({ day, week, year })
  vi.unstubAllEnvs()
})

it.each([
  [2024, 3, 'Mar 2024', 31, { column: 0, row: 5 }],
  [2026, 2, 'Feb 2026', 28, { column: 6, row: 3 }],
  [2025, 12, 'Dec 2025', 31, { column: 3, row: 4 }],
])('%i/%i is laid out in weeks', (year, month, name, length, place) => {
  const { days, ...rest } = toCalendarMonth(toMonthsSinceYear0({ year, month }))
  expect([rest.name, days.length, getCellPosition(days.at(-1)!)]).toEqual([name, length, place])
})

it.each([
  ['in any other week', [3, 1, 2027], [1, 2027], { column: 0, row: 1, isAbove: false }],
  ['in the fifth week', [30, 1, 2027], [1, 2027], { column: 6, row: 4, isAbove: true }],
  ['in the sixth week', [31, 1, 2027], [1, 2027], { column: 0, row: 5, isAbove: true }],
  ['in the last of four weeks', [28, 2, 2026], [2, 2026], { column: 6, row: 3, isAbove: true }],
  ['after turning to a shorter month', [31, 1, 2027], [2, 2026], { column: 0, row: 3, isAbove: true }],
] as const)('opens the menu of a day within its month: %s', (_where, [day, month, year], shown, place) => {
  expect(getDayMenuPlace({ day, month, year }, toMonthsSinceYear0({ month: shown[0], year: shown[1] }))).toEqual(place)
})
