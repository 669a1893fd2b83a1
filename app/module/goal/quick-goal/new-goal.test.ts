import { expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing.ts'
import { NewGoal } from './new-goal'

it.each([
  ['a new goal', {}, /^#\/app\/goal\/\d+\/1$/],
  ['all goals if the site has not named it', { change: () => true }, /^#\/app\/goal\/my-goals$/],
])('leads to %s', async (_what, fault, address) => {
  const site = useSite()
  const { alert } = useDialogs()
  const vm = new NewGoal()
  const goToPage = vi.spyOn(vm, 'goToPage').mockReturnValue()
  vm.draft.held.sTitle = 'Sing'
  if ('change' in fault) site.next('goal/addGoal', fault)
  expect(await vm.onSave()).toBe(true)
  expect(goToPage).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(address))
  expect([alert.mock.calls.length, vm.draft.held.sTitle]).toEqual([0, ''])
})
