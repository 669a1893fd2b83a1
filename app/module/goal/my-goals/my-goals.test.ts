import { expect, it, vi } from 'vitest'
import type { Fault } from '../../../../site/site.ts'
import { mockDialogs, mockSite } from '../../../../site/testing.ts'
import { MyGoals } from './my-goals'

it.each<[string, Fault | undefined, RegExp]>([
  ['a new goal', undefined, /^#\/app\/goal\/\d+\/1$/],
  ['all goals if the response lacks the id of the new one', { change: () => true }, /^#\/app\/goal\/my-goals$/],
])('opens %s', async (_what, fault, address) => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const goals = new MyGoals('goal/myGoalFetch')
  const goToPage = vi.spyOn(goals, 'goToPage').mockReturnValue()
  goals.newGoal.entered.sTitle = 'Sing'
  if (fault) site.next('goal/addGoal', fault)
  expect(await goals.saveNewGoal()).toBe(true)
  expect(goToPage).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(address))
  expect([alert.mock.calls.length, goals.newGoal.entered.sTitle]).toEqual([0, ''])
})

it('shows a new goal in the list if the member is already writing the next one', async () => {
  mockSite()
  const goals = new MyGoals('goal/myGoalFetch')
  await goals.loadMore()
  goals.newGoal.entered.sTitle = 'Sing'
  const adding = goals.saveNewGoal()
  goals.newGoal.entered.sTitle = 'Dance'
  await adding
  await expect.poll(() => goals.items.map(goal => goal.getTitle())).toContain('Sing')
})
