import { expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing.ts'
import { NewGoal } from './new-goal'

it('leads to a new goal only once the site has named it', async () => {
  const site = useSite()
  const { alert } = useDialogs()
  const vm = new NewGoal()
  const goToPage = vi.spyOn(vm, 'goToPage').mockReturnValue()
  vm.formData.sTitle = 'Sing'
  for (const reply of [{}, [], { iGoalId: 7 }]) site.next('goal/addGoal', { reply })
  for (let tries = 1; tries <= 3; tries++) {
    expect(await vm.onSave()).toBe(false)
    expect([alert.mock.calls.length, vm.formData.sTitle]).toEqual([tries, 'Sing'])
  }
  expect(await vm.onSave()).toBe(true)
  expect(goToPage).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/^#\/app\/goal\/\d+\/1$/))
})
