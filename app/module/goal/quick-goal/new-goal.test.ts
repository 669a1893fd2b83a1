import { expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing.ts'
import { MyGoals } from '../my-goals/my-goals'
import { NewGoal } from './new-goal'

it.each([
  ['a new goal', {}, /^#\/app\/goal\/\d+\/1$/],
  ['all goals if the site has not named it', { change: () => true }, /^#\/app\/goal\/my-goals$/],
])('leads to %s', async (_what, fault, address) => {
  const site = useSite()
  const { alert } = useDialogs()
  const vm = new NewGoal(() => {})
  const goToPage = vi.spyOn(vm, 'goToPage').mockReturnValue()
  vm.draft.held.sTitle = 'Sing'
  if ('change' in fault) site.next('goal/addGoal', fault)
  expect(await vm.onSave()).toBe(true)
  expect(goToPage).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(address))
  expect([alert.mock.calls.length, vm.draft.held.sTitle]).toEqual([0, ''])
})

it('shows a new goal among the others if the member is writing the next one by then', async () => {
  useSite()
  const goals = new MyGoals('goal/myGoalFetch')
  await goals.loadMore()
  const vm = new NewGoal(goals.renew)
  vm.draft.held.sTitle = 'Sing'
  const saving = vm.onSave()
  vm.draft.held.sTitle = 'Dance'
  await saving
  await expect.poll(() => goals.items.map(goal => goal.getTitle())).toContain('Sing')
})
