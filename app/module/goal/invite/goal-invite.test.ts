import { nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { $history } from '@/global/navigation/router'
import { startSession } from '@/global/session/session'
import { forgetSession } from '@/global/visit/end-session'
import { User } from '@/module/user/user'
import { mockDialogs, mockSite } from '../../../../site/testing.ts'
import { GoalInvite } from './goal-invite'

it('searches for a typed name or address before it sends the invitations', async () => {
  const site = mockSite()
  mockDialogs()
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

it('does not invite a chosen member a second time by their address', async () => {
  const site = mockSite()
  const vm = new GoalInvite('7')
  vm.searchData.sSearch = 'noor@example.com'
  await vm.searchMember()
  vm.chooseMember(vm.items[0]!)
  await vm.searchMember()
  expect(vm).toMatchObject({ noItems: false, items: [], sIds: '12,', sEmail: '' })
  expect(site.asked('goal/memberSearch')).toHaveLength(3)
})

it('does not invite an address that was removed before the session ended', async () => {
  const site = mockSite()
  mockDialogs()
  vi.spyOn($history, 'backTo').mockReturnValue()
  const signIn = () => startSession({ token: 'sample-token', iUserId: 1 })
  signIn()
  const vm = new GoalInvite('7')
  await nextTick()
  vm.searchData.sSearch = 'wrong@example.com'
  await vm.searchMember()
  vm.removeMember(vm.chosen[0]!)
  vm.chooseMember(User.from({ iUserId: 12, sTitle: 'Noor' }))
  forgetSession()
  signIn()
  const next = new GoalInvite('7')
  await expect.poll(() => next.chosen).toHaveLength(1)
  await next.sendInvite()
  expect(site.asked('goal/memberInvite')).toMatchObject([{ sIds: '12,', sEmail: '' }])
  forgetSession()
})
