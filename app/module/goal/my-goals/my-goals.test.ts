import { expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing.ts'
import { MyGoals } from './my-goals'

it.each([
  ['a new goal', {}, /^#\/app\/goal\/\d+\/1$/],
  ['all goals if the site has not named it', { change: () => true }, /^#\/app\/goal\/my-goals$/],
])('leads to %s', async (_what, fault, address) => {
  const site = useSite()
  const { alert } = useDialogs()
  const goals = new MyGoals('goal/myGoalFetch')
  const goToPage = vi.spyOn(goals, 'goToPage').mockReturnValue()
  goals.newGoal.held.sTitle = 'Sing'
  if ('change' in fault) site.next('goal/addGoal', fault)
  expect(await goals.addGoal()).toBe(true)
  expect(goToPage).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(address))
  expect([alert.mock.calls.length, goals.newGoal.held.sTitle]).toEqual([0, ''])
})

it('shows a new goal among the others if the member is writing the next one by then', async () => {
  useSite()
  const goals = new MyGoals('goal/myGoalFetch')
  await goals.loadMore()
  goals.newGoal.held.sTitle = 'Sing'
  const adding = goals.addGoal()
  goals.newGoal.held.sTitle = 'Dance'
  await adding
  await expect.poll(() => goals.items.map(goal => goal.getTitle())).toContain('Sing')
})
