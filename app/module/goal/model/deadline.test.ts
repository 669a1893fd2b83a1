import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { countDays, getTooEarlyError, validDeadline } from './deadline'
import { Task, sortByDeadline } from '../task/task'

it.each([
  ['2-29-2028', true],
  ['2-29-2027', false],
  ['2-29-2000', true],
  ['2-29-2100', false],
  ['04-30-2027', true],
  ['4-31-2027', false],
  ['13-1-2027', false],
  ['0-1-2027', false],
  ['1-0-2027', false],
  ['1-1-3000', true],
  ['1-1-3001', false],
  ['1-1-0999', false],
  ['1-1-27', false],
  ['1-1-', false],
  ['1-1-2027 ', false],
])('%s is a deadline: %s', (text, isValid) => expect(validDeadline(text)).toBe(isValid))

it.each([
  ['2027-3-7', '3-8-2027', 1],
  ['2027-03-07', '2027-3-7', 0],
  // The clocks change in between, both north and south of the equator.
  ['2027-3-1', '2027-4-30', 60],
  ['2027-10-1', '2027-11-30', 60],
  ['2027-3-7', '2026-3-7', -365],
  ['', '2027-3-7', undefined],
])('from %s to %s it is %s days', (from, to, days) => expect(countDays(from, to)).toBe(days))

beforeEach(() => void vi.useFakeTimers({ now: new Date(2027, 2, 7, 23, 30) }))
afterEach(() => void vi.useRealTimers())

it.each(['03-07-2027', '3-7-2027', '03-08-2027'])('%s is not over on the evening of 7 March', day =>
  expect(getTooEarlyError(day)).toBeUndefined(),
)
it('names the current day if a deadline is in the past', () =>
  expect(getTooEarlyError('03-06-2027')).toEqual(['Your completion date must be set beyond %s', 'Mar 7, 2027']))

it('sorts tasks by due date, with those without a date at the end', () => {
  const days = ['Soon', 'Mar 9, 2027', '', 'Dec 1, 2026', '2027-3-7']
  const tasks = sortByDeadline(days.map(deadline_txt => Task.from({ deadline_txt })))
  expect(tasks.map(task => task.deadline_txt)).toEqual(['Dec 1, 2026', '2027-3-7', 'Mar 9, 2027', 'Soon', ''])
})
