import dayjs from 'dayjs'
import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { BaseController } from '@/global/base/base-controller'
import { mockSite } from '../../../../site/testing.ts'
import { PlannerItem } from './planner-item'
import { getDayOptions, getInitialReminder, Reminder } from './reminder'

it('offers the right days, even if the clocks change or the month ends in between', () => {
  const days = (today: string) => getDayOptions(dayjs(today)).map(({ label, value }) => [label, value])
  expect(days('2024-03-29T23:30')).toEqual([
    ['Today', '2024-03-29'],
    ['Tomorrow', '2024-03-30'],
    ['Next Friday', '2024-04-05'],
  ])
  expect(days('2024-03-30T23:59')[1]).toEqual(['Tomorrow', '2024-03-31'])
})

it.each([
  { name: 'nothing yet', saved: {}, day: '2024-03-05', time: '09:00' },
  { name: 'as texts', saved: { date: 'Mar 7, 2024', time: '5:00 pm' }, day: '2024-03-07', time: '17:00' },
  { name: 'as the site stores it', saved: { date: '2024-03-07', time: '17:05:00' }, day: '2024-03-07', time: '17:05' },
  {
    name: 'in parts, for an iPhone',
    saved: { date: '2024-03-07', hour: 12, minute: 5, timezone: 'am' },
    day: '2024-03-07',
    time: '00:05',
  },
  {
    name: 'in parts, with 24 hours',
    saved: { date: '2024-03-07', hour: '17', minute: '0', timezone: 'Europe/Lisbon' },
    day: '2024-03-07',
    time: '17:00',
  },
  { name: 'unreadable', saved: { date: 'soon', time: 'late' }, day: '2024-03-05', time: '09:00' },
])('reads a reminder: $name', ({ saved, day, time }) => {
  expect(getInitialReminder(saved, dayjs('2024-03-05'))).toEqual({ day, time })
})

it.each([
  ['2024-03-05T08:59', '2024-03-05', '09:00'],
  ['2024-03-05T13:00', '2024-03-05', '17:00'],
  ['2024-03-31T21:00', '2024-04-01', '09:00'],
])('suggests the next time of the day at %s', (now, day, time) => {
  expect(getInitialReminder({}, dayjs(now))).toEqual({ day, time })
})

it('moves the reminder of an overdue to-do to today if only a new time is chosen', () => {
  const saved = { date: '2024-03-05', time: '09:00:00' }
  const vm = new Reminder(PlannerItem.from({ iId: 1 }), saved, new BaseController(), () => {})
  expect(vm.day).toBe('2024-03-05')
  vm.time = '17:00'
  expect(vm.day).toBe(dayjs().format('YYYY-MM-DD'))
})

it('shows a saved reminder even if the panel was closed before the response', async () => {
  mockSite().next('goal/todoReminderSave', { reply: { remindTime: 'Friday 9:00' } })
  const item = PlannerItem.from({ iId: 1 })
  const planner = new BaseController()
  const panel = effectScope()
  const vm = panel.run(() => new Reminder(item, {}, planner, () => {}))!
  const saving = vm.saveReminder()
  panel.stop()
  await saving
  expect(item.remindTime).toBe('Friday 9:00')
})

it('removes a reminder only after it was saved, even if the panel was closed and opened in between', async () => {
  const site = mockSite()
  const open = () => new Reminder(PlannerItem.from({ iId: 1 }), {}, new BaseController(), () => {})
  const taps = [open().saveReminder(), open().cancelReminder()]
  expect(site.asked('goal/todoReminderCancel')).toEqual([])
  await Promise.all(taps)
  expect(site.calls.map(({ api }) => api)).toEqual(['goal/todoReminderSave', 'goal/todoReminderCancel'])
})

it('hides the bell of a removed reminder', async () => {
  mockSite().next('goal/todoReminderCancel', { reply: {} })
  const item = PlannerItem.from({ iId: 1, sType: 'goal_todo', duration: 60, time: '17:00' })
  expect(item.hasPendingReminder()).toBe(true)
  await new Reminder(item, {}, new BaseController(), () => {}).cancelReminder()
  expect(item.hasPendingReminder()).toBe(false)
})
