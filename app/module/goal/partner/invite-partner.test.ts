import { expect, it, vi } from 'vitest'
import { $history } from '@/global/navigation/router'
import { User } from '@/module/user/user'
import { mockDialogs, mockSite } from '../../../../site/testing.ts'
import { InvitePartner } from './invite-partner'

it('does not send the invitations again while the goal is opening', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new InvitePartner('7')
  vi.spyOn($history, 'backTo').mockReturnValue()
  for (const iUserId of [12, 7]) vm.chooseMember(User.from({ iUserId }))
  site.next('goal/memberInvitePartner', 'refuse')
  for (let tries = 0; tries < 3; tries++) await vm.sendInvite()
  expect(site.asked('goal/memberInvitePartner')).toEqual(Array(2).fill({ sIds: '12,7', iGoalId: '7' }))
})

it('does not speak of a search if only the text of the invitation could not be loaded', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  site.next('goal/getInviteMessage', 'lose')
  const vm = new InvitePartner('8')
  await expect.poll(() => alert.mock.calls).toEqual([['Can not load data from server']])
  site.next('goal/memberSearch', 'lose')
  vm.searchData.sSearch = 'a'
  await vm.searchMember()
  expect(alert).toHaveBeenLastCalledWith('Cannot search member')
})

it('deselects a member who follows the goal by now, if the response to the invitation got lost', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new InvitePartner('7')
  vm.chooseMember(User.from({ iUserId: 12 }))
  site.next('goal/memberInvitePartner', { change: () => undefined })
  await vm.sendInvite()
  vm.chooseMember(User.from({ iUserId: 7 }))
  vm.searchData.sSearch = 'a'
  await vm.searchMember()
  expect(vm.selectedMembers.map(member => member.getId())).toEqual([7])
})
