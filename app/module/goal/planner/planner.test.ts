import { effectScope } from 'vue'
import { afterEach, expect, it, onTestFinished, vi } from 'vitest'
import type { Fault } from '../../../../site/site'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { trackChange } from '@/global/request/changes'
import { $http2 } from '@/global/request/http2'
import { HttpError, Refusal } from '@/global/request/reply'
import { Planner } from './planner'
import { PlannerItem } from './planner-item'

const row = (sType: string, iId: number) => ({ sType, iId, sTitle: `${sType} ${iId}` })
const week = [row('goal_todo', 1), row('habit', 1), row('goal_milestone', 1), row('goal_todo', 2)]

afterEach(() => void vi.restoreAllMocks())

async function openWeek() {
  const post = vi.spyOn($http2, 'post').mockResolvedValueOnce(week)
  const get = vi.spyOn($http2, 'get').mockResolvedValue({})
  const vm = new Planner()
  await vm.loadMore()
  const removeRow = (item: PlannerItem) => vm.removeWithUndo({ item, rowsBefore: [...vm.items] })
  return { vm, get, post, removeRow, titles: () => vm.items.map(item => item.getTitle()) }
}

const hour = 3600
it.each([
  [{ sType: 'goal_todo' }, 72 * hour, '3 days old'],
  [{ sType: 'habit', remindTime: false }, 24 * hour, 'a day old'],
  // The phone's clock is slow.
  [{ sType: 'goal_todo' }, -2 * hour, 'a few seconds old'],
  [{ sType: 'goal_todo', remindTime: 'Friday 9:00' }, 72 * hour, 'Friday 9:00'],
  [{ sType: 'goal_milestone', dayExpireComplete: 'in 5 days' }, 72 * hour, 'in 5 days'],
  [{ sType: 'goal_milestone' }, 72 * hour, ''],
])('%o that was created %i seconds ago shows the time "%s"', (fields, age, time) => {
  expect(PlannerItem.from({ ...fields, iTimeStamp: Date.now() / 1000 - age }).getTimeText()).toBe(time)
})

it('puts an item back in its place, whatever was added or removed since', async () => {
  const { vm, post, removeRow, titles } = await openWeek()
  const [todo, habit, task] = vm.items
  removeRow(habit!)
  removeRow(task!)
  post.mockResolvedValueOnce(row('goal_todo', 3))
  await vm.saveNewTodo()
  await vm.undoCompletion()
  expect(titles()).toEqual(['goal_todo 3', 'goal_todo 1', 'goal_milestone 1', 'goal_todo 2'])

  removeRow(todo!)
  await vm.undoCompletion()
  expect(titles()).toEqual(['goal_todo 3', 'goal_todo 1', 'goal_milestone 1', 'goal_todo 2'])

  removeRow(vm.items[2]!)
  post.mockResolvedValueOnce([week[0], week[3]])
  await vm.refresh()
  await vm.undoCompletion()
  expect(titles()).toEqual(['goal_todo 1', 'goal_milestone 1', 'goal_todo 2'])

  // The list is reloaded after the response, but before the row was removed.
  const completed = (await vm.saveCompletion(vm.items[0]!))!
  post.mockResolvedValueOnce([week[2], week[3]])
  await vm.refresh()
  vm.removeWithUndo(completed)
  await vm.undoCompletion()
  expect(titles()).toEqual(['goal_todo 1', 'goal_milestone 1', 'goal_todo 2'])
})

it('says why undoing has failed, and offers it again', async () => {
  const { vm, get, removeRow, titles } = await openWeek()
  const { alert } = mockDialogs()
  get.mockRejectedValueOnce(new Refusal('Too late'))
  removeRow(vm.items[0]!)
  await vm.undoCompletion()
  expect(alert).toHaveBeenCalledWith('Too late')
  expect(titles()).not.toContain('goal_todo 1')
  await vm.undoCompletion()
  expect(titles()).toContain('goal_todo 1')
  expect(vm.completed).toBeUndefined()
})

it('does not list a completed item again if a later page contains it, until that is undone', async () => {
  const { vm, post, removeRow, titles } = await openWeek()
  removeRow(vm.items[0]!)
  post.mockResolvedValueOnce(week).mockResolvedValueOnce([])
  await vm.loadMore()
  expect(titles()).toEqual(['habit 1', 'goal_milestone 1', 'goal_todo 2'])
  await vm.undoCompletion()
  expect(titles()[0]).toBe('goal_todo 1')
})

it('keeps the rows below one that was put back', async () => {
  mockSite()
  const vm = new Planner()
  await vm.loadMore()
  const lastOfPage = vm.items.at(-1)!
  await vm.loadMore()
  const [firstRow, ...otherRows] = vm.items
  // Completed on another device, so the first row of the second page moves up to the first page.
  await new Planner().saveCompletion(firstRow!)
  vm.removeWithUndo((await vm.saveCompletion(lastOfPage))!)
  await vm.undoCompletion()
  vm.setVisibleRows(() => vm.items.slice(vm.items.indexOf(lastOfPage)))
  await vm.reloadIfOutdated()
  expect(vm.items).toEqual(otherRows)
})

it.each([
  [0, false],
  [5, true],
])('keeps its rows above the news feed if %i of them are in view', async (count, isAtStart) => {
  mockSite()
  const vm = new Planner()
  await vm.loadMore()
  await vm.loadMore()
  vm.setVisibleRows(
    () => vm.items.slice(0, count),
    () => isAtStart,
  )
  const [firstRow, ...otherRows] = vm.items
  await new Planner().saveCompletion(firstRow!)
  await vm.reloadIfOutdated()
  expect(vm.items).toEqual(otherRows)
})

it('removes an item in view that was completed elsewhere, without waiting for the rows below', async () => {
  const site = mockSite()
  const vm = new Planner()
  await vm.loadMore()
  await vm.loadMore()
  vm.setVisibleRows(() => vm.items.slice(0, 5))
  const [firstRow, ...otherRows] = vm.items
  await new Planner().saveCompletion(firstRow!)
  // The first page arrives, and the second one is lost.
  site.next('goal/topGoalFetch', { change: rows => rows })
  site.next('goal/topGoalFetch', 'lose')
  await vm.reloadIfOutdated()
  expect(vm.items).toEqual(otherRows)
})

it('keeps all rows while it reloads, although one from below is now the last one on the first page', async () => {
  const site = mockSite()
  const vm = new Planner()
  await vm.loadMore()
  await vm.loadMore()
  vm.setVisibleRows(() => vm.items.slice(0, 5))
  const rowsBefore = [...vm.items]
  site.next('goal/topGoalFetch', { change: rows => [...(rows as object[]).slice(0, 9), { ...rowsBefore.at(-1) }] })
  site.next('goal/topGoalFetch', 'lose')
  await trackChange(Promise.resolve())
  await vm.reloadIfOutdated()
  expect(vm.items).toEqual(expect.arrayContaining(rowsBefore))
})

it('reloads all rows in place when the planner is pulled down, so that the news feed stays below them', async () => {
  mockSite()
  const vm = new Planner()
  for (const title of 'abcdefghijkl') await vm.send('goal/todoSave', { title })
  for (let page = 1; page <= 3; page++) await vm.loadMore()
  const [firstRow, ...otherRows] = vm.items
  expect(otherRows.length).toBeGreaterThan(20)
  await new Planner().saveCompletion(firstRow!)
  await vm.refresh()
  expect(vm.items).toHaveLength(otherRows.length + 1)
  await expect.poll(() => vm.items).toEqual(otherRows)
})

it('keeps a to-do that was refused after the member left the planner, until it is saved', async () => {
  const site = mockSite()
  mockDialogs()
  const leave = async (answer?: Fault) => {
    const scope = effectScope()
    const vm = scope.run(() => new Planner())!
    vm.newTodo.entered.title ||= 'Buy shoes'
    if (answer) site.next('goal/todoSave', answer)
    const adding = vm.saveNewTodo()
    scope.stop()
    await adding
    return new Planner().newTodo.entered.title
  }
  expect(await leave('refuse')).toBe('Buy shoes')
  expect(await leave()).toBe('')
})

it('loads a new to-do that the response lacks', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new Planner()
  await vm.loadMore()
  vm.newTodo.entered.title = 'Buy shoes'
  site.next('goal/todoSave', { change: () => true })
  expect(await vm.saveNewTodo()).toBe(true)
  await expect.poll(() => vm.items[0]!.getTitle()).toBe('Buy shoes')
})

it('shows a to-do that was saved although the response got lost', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new Planner()
  await vm.loadMore()
  vm.newTodo.entered.title = 'Buy shoes'
  site.next('goal/todoSave', { change: () => undefined })
  expect(await vm.saveNewTodo()).toBe(false)
  await expect.poll(() => vm.items[0]!.getTitle()).toBe('Buy shoes')
})

it('removes an item that was completed just before the planner opened, once the site has saved that', async () => {
  const site = mockSite()
  const scope = effectScope()
  const left = scope.run(() => new Planner())!
  await left.loadMore()
  const [todo] = left.items
  site.next('goal/todoComplete', 'slow')
  void left.saveCompletion(todo!)
  scope.stop()

  const vm = new Planner()
  await vm.loadMore()
  expect(vm.items[0]!.iId).toBe(todo!.iId)
  await expect.poll(() => vm.items[0]!.iId).not.toBe(todo!.iId)
})

it('reloads the list on a new day without an alert if that fails, and offers no undo for a habit of the day before', async () => {
  onTestFinished(() => void vi.useRealTimers())
  vi.useFakeTimers({ now: new Date(2027, 2, 27, 23, 50), toFake: ['Date'] })
  const { vm, post, removeRow, titles } = await openWeek()
  const { alert } = mockDialogs()
  vm.setVisibleRows(() => vm.items)
  removeRow(vm.items[1]!)
  vm.refreshOnNewDay()
  expect(post).toHaveBeenCalledTimes(1)
  expect(vm.completed).toBeTruthy()

  vi.setSystemTime(new Date(2027, 2, 28, 0, 1))
  post.mockRejectedValueOnce(new HttpError(0))
  vm.refreshOnNewDay()
  expect(vm.completed).toBeUndefined()
  await vm.reloadIfOutdated()
  post.mockResolvedValueOnce([row('habit', 2)]).mockResolvedValue([])
  await vm.reloadIfOutdated()
  expect(titles()).toEqual(['habit 2'])
  expect(alert).not.toHaveBeenCalled()
})
