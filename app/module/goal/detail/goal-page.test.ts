import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing.ts'
import * as overlay from '@/global/dialog/overlay'
import { $http2 } from '@/global/request/http2'
import { $site } from '@/settings/site'
import { MyGoals } from '../my-goals/my-goals'
import { GoalPage } from './goal-page'

const done = 'goal/doCompleteMilestoneGoal'

it('updates the due dates that a completed task has moved, even if a task was added in the meantime', async () => {
  const site = mockSite()
  const vm = new GoalPage('7')
  await expect.poll(() => vm.loader.isReady).toBe(true)
  const [, , , task, second, third] = vm.milestones
  const { iCompletionDegree } = vm.item
  const reply = {
    is_completed: 1,
    iCompletionShow: '57%',
    iCompletion: '57%',
    miles: [{ index: 5, deadline_txt: 'May 1, 2040' }],
  }
  site.next(done, { reply })
  const completing = vm.toggleTask(task!)
  vm.showNewTask({ data: { id: 1, title: 'The first of all', deadline_txt: 'Jan 1, 2020' } })
  await completing

  expect(task!.isDone()).toBe(true)
  expect(third!.deadline_txt).toBe('May 1, 2040')
  expect(second!.deadline_txt).not.toBe('May 1, 2040')
  expect(vm.item).toMatchObject({ iCompletionShow: '57%', iCompletionDegree })
})

it('reloads the progress of the goal after two tasks were completed at the same time', async () => {
  const site = mockSite()
  const vm = new GoalPage('7')
  await expect.poll(() => vm.loader.isReady).toBe(true)
  const { iCompletionShow: shown } = vm.item
  for (const iCompletionShow of ['71%', '57%'])
    site.next(done, { reply: { is_completed: 1, iCompletionShow, miles: false } })
  await Promise.all(vm.milestones.slice(3, 5).map(vm.toggleTask))
  await expect.poll(() => vm.item.iCompletionShow).toBe(shown)
})

it('shows a task as done even if the response got lost', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new GoalPage('7')
  await expect.poll(() => vm.loader.isReady).toBe(true)
  site.next(done, { change: () => undefined })
  await vm.toggleTask(vm.milestones[3]!)
  await expect.poll(() => vm.milestones[3]!.isDone()).toBe(true)
})

it('shows a new task only once if the goal was reloaded before the response to creating it', async () => {
  mockSite()
  const vm = new GoalPage('7')
  await expect.poll(() => vm.loader.isReady).toBe(true)
  const { length } = vm.milestones
  vm.showNewTask({ data: { id: '74', title: 'First 10 km', deadline_txt: 'Jan 1, 2040' } })
  expect(vm.milestones).toHaveLength(length)
})

it('does not congratulate a member who reopens a task, even if the response is empty', async () => {
  const site = mockSite()
  const openModal = vi.spyOn(overlay, 'openModal')
  const vm = new GoalPage('7')
  await expect.poll(() => vm.loader.isReady).toBe(true)
  vm.item.iCompletionShow = '100%'
  site.next(done, { reply: null })
  await vm.toggleTask(vm.milestones[0]!)
  expect(vm.milestones[0]!.isDone()).toBe(false)
  expect(openModal).not.toHaveBeenCalled()
})

it('removes values of a goal and its tasks that a later response lacks', async () => {
  const site = mockSite()
  const reply = (goal: object, task: object) => ({ reply: { id: 99, ...goal, milestones: [{ id: 1, ...task }] } })
  site.next('goal/goalItem', reply({ isMember: 1, canEdit: 1 }, { is_completed: 1 }))
  const vm = new GoalPage('99')
  await expect.poll(() => vm.loader.isReady).toBe(true)
  const [task] = vm.milestones
  site.next('goal/goalItem', reply({}, {}))
  await vm.loader.refresh()
  expect(vm.milestones[0]).toBe(task)
  expect([task!.isDone(), vm.canDrag(task!), vm.item.canEdit()]).toEqual([false, false, false])
})

it('sends nothing if a task can’t be reopened, or if the goal is somebody else’s', async () => {
  const site = mockSite()
  for (const id of ['11', '10']) {
    const vm = new GoalPage(id)
    await expect.poll(() => vm.loader.isReady).toBe(true)
    for (const task of vm.milestones.slice(0, 2)) await vm.toggleTask(task)
  }
  expect(site.asked(done)).toEqual([])
})

it('shows a task as done that was completed just before the goal was opened', async () => {
  const site = mockSite()
  site.next(done, 'slow')
  void $http2.get(done, { item_id: 74, status: 'complete' }, { kind: 'change' })
  const vm = new GoalPage('7')
  await expect.poll(() => vm.milestones[3]?.isDone()).toBe(true)
})

it.each([
  ['a message', false, 'toast', 'Cannot delete goal'],
  ['an alert after the member has left', true, 'alert', 'Not done: Cannot delete goal'],
] as const)('keeps a goal in the lists if the site refuses to delete it, and says so in %s', async (...row) => {
  const [, hasLeft, kind, text] = row
  const site = mockSite()
  const dialogs = mockDialogs()
  const goals = new MyGoals('goal/myGoalFetch')
  await goals.loadMore()
  const ids = goals.items.map(goal => goal.getId())
  const vm = new GoalPage('7')
  await expect.poll(() => vm.loader.isReady).toBe(true)
  site.next('goal/goalDelete', 'refuse')
  const deleting = vm.goDelete()
  await expect.poll(() => site.asked('goal/goalDelete')).toHaveLength(1)
  vm.closed = hasLeft
  await deleting
  expect(dialogs[kind]).toHaveBeenCalledWith(text)
  expect(goals.items.map(goal => goal.getId())).toEqual(ids)
})

it.each([
  ['a deleted goal', 'app/goal/7'],
  ['the comments on its tasks', 'app/goal/milestone/note/7/71/0'],
])('leaves no way back to %s, even if the member has left before the response', async (_what, home) => {
  const site = mockSite()
  mockDialogs()
  $site.home = home
  const vm = new GoalPage('7')
  await expect.poll(() => vm.loader.isReady).toBe(true)
  const deleting = vm.goDelete()
  await expect.poll(() => site.asked('goal/goalDelete')).toHaveLength(1)
  vm.closed = true
  await deleting
  expect($site.home).toBe('app/goals')
})
