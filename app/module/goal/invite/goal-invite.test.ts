import { expect, it, vi } from 'vitest'
import { $history } from '@/global/navigation/router'
import { useDialogs, useSite } from '../../../../site/testing.ts'
import { GoalInvite } from './goal-invite'

it('forgets nobody who was typed and not looked for', async () => {
  const site = useSite()
  useDialogs()
  const vm = new GoalInvite('7')
  vi.spyOn($history, 'backTo').mockReturnValue()
  const send = async (typed: string) => {
    vm.searchData.sSearch = typed
    await vm.sendInvite()
    return site.asked('goal/memberInvite').length
  }
  expect(await send('Noor')).toBe(0)
  vm.chooseMember(vm.items[0]!)
  expect(await send('Nobody')).toBe(0)
  expect(vm.noItems).toBe(true)
  site.next('goal/memberSearch', 'lose')
  expect(await send('new@example.com')).toBe(0)
  expect(await send('new@example.com')).toBe(1)
  expect(site.asked('goal/memberInvite')).toMatchObject([{ sIds: '12,', sEmail: 'new@example.com,' }])
})
