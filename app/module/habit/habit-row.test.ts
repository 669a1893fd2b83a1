import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { toCalendarMonth } from './days'
import { Habit } from './habit'
import { HabitRow } from './habit-row'
import { Habits } from './habits'

const day = { day: 5, month: 3, year: 2024 }

function openRow(weekMaps: object = []) {
  const site = mockSite()
  const { alert } = mockDialogs()
  const vm = new HabitRow(Habit.from({ id: 404, weekMaps, notes: [] }), new Habits())
  vm.openDayMenu(day)
  return { site, vm, alert }
}

it('shows a mark at once, and rolls it back if the site refuses it', async () => {
  const { site, vm, alert } = openRow({ habit_404_5_3_2024: 'skiped' })
  site.next('goal/habitDo', 'refuse')
  const marked = vm.markChosenDay(1, 'done')
  expect(vm.getStatus(day)).toBe('done')
  await marked
  expect([vm.getStatus(day), alert.mock.calls.length]).toEqual(['skiped', 1])
})

it('sends the marks of a day in the order of the taps, and shows the last one that the site has accepted', async () => {
  const { site, vm } = openRow()
  let answer!: (reply: object) => void
  site.next('goal/habitDo', { reply: new Promise(done => (answer = done)) })
  const marked = [vm.markChosenDay(1, 'done'), vm.markChosenDay(2, 'canceled')]
  expect(vm.getStatus(day)).toBe('canceled')
  await expect.poll(() => site.asked('goal/habitDo')).toHaveLength(1)
  vm.openDayMenu({ ...day, day: 6 })
  await vm.markChosenDay(3, 'skiped')
  site.next('goal/habitDo', 'refuse')
  answer({ streak: 1 })
  await Promise.all(marked)
  expect(vm.getStatus(day)).toBe('done')
  expect(site.asked('goal/habitDo').map(({ action }) => action)).toEqual(['1', '3', '2'])

  // The habit is loaded again after the day was marked on another phone.
  vm.habit.merge({ weekMaps: { habit_404_5_3_2024: 'skiped' } })
  expect(vm.getStatus(day)).toBe('skiped')
})

it('lists the newest note of a day first, and none that the site has refused', async () => {
  const { site, vm } = openRow()
  vm.habit.merge({ notes: { note_404_5_3_2024: { 1: 'Old' } } })
  site.next('goal/noteSave', 'refuse')
  const saved = []
  for (const text of ['One', 'One', 'Two']) saved.push(await vm.addNote(day, text))
  expect(saved).toEqual([false, true, true])
  expect(vm.habit.getNotes(day)).toEqual(['Two', 'One', 'Old'])
  expect(site.asked('goal/noteSave').at(-1)).toEqual({ id: '404', day: '2', week: '10', year: '2024', title: 'Two' })
})

it('saves a note that was begun before the habits were reloaded', async () => {
  const site = mockSite()
  const list = new Habits()
  await list.loadMore()
  const vm = new HabitRow(list.items[0]!, list)
  await list.refresh()
  expect(await vm.addNote(day, 'Half')).toBe(true)
  expect(list.items[0]!.getNotes(day)).toEqual(['Half'])
  expect(site.asked('goal/noteSave')).toHaveLength(1)
})

it.each([
  ['marks a day of it', (vm: HabitRow) => vm.markChosenDay(1, 'done')],
  ['adds a note', (vm: HabitRow) => vm.addNote(day, 'Half')],
  ['renames it', (vm: HabitRow) => vm.renameHabit('Stretch')],
])('removes a habit that was deleted elsewhere from the list when the member %s', async (_what, change) => {
  const site = mockSite()
  mockDialogs()
  const list = new Habits()
  await list.loadMore()
  const [habit] = list.items
  const vm = new HabitRow(habit!, list)
  vm.openDayMenu(day)
  const data = { iEntryId: habit!.getId() }
  await site.handle({ api: 'goal/removeHabit', method: 'POST', token: 'sample-token', data })
  await change(vm)
  await expect.poll(() => list.items).not.toContain(habit)
})

it('shows the right streak after several days were marked, in whatever order the responses arrive', async () => {
  const site = mockSite()
  const list = new Habits()
  await list.loadMore()
  const vm = new HabitRow(list.items[0]!, list)
  const streaks = [1, 2].map(streak => ({ streak }))
  let answer!: (reply: object) => void
  site.next('goal/habitDo', { change: () => new Promise(done => (answer = done)) })
  site.next('goal/habitDo', { change: () => streaks[1] })
  vm.openDayMenu(day)
  const marked = vm.markChosenDay(1, 'done')
  await expect.poll(() => answer).toBeTruthy()
  vm.openDayMenu({ ...day, day: 6 })
  await vm.markChosenDay(1, 'done')
  site.next('goal/habitFetch', { change: (rows: any) => rows.map((row: object) => ({ ...row, ...streaks[1] })) })
  answer(streaks[0]!)
  await marked
  await expect.poll(() => list.items[0]!.streak).toBe(2)
})

it('shows the new month if the calendar has stayed open overnight', () => {
  onTestFinished(() => void vi.useRealTimers())
  vi.setSystemTime(new Date(2027, 0, 31, 23, 59))
  const { vm } = openRow()
  vi.setSystemTime(new Date(2027, 1, 1, 0, 1))
  expect(toCalendarMonth(vm.month).name).toBe('Feb 2027')
})
