import { expect, it, vi } from 'vitest'
import { ListController } from '@/global/base/list/list-controller'
import { User } from '@/module/user/user'
import { mockDialogs, mockSite } from '../../../../site/testing.ts'
import { AssignTask } from './assign-task'

it('shows the state on the site after quick taps whose requests got lost', async () => {
  const site = mockSite()
  mockDialogs()
  site.next('goal/milestoneTaskGet', { reply: { aMembers: [{ user_id: 3, user_title: 'Marco', is_assigned: '0' }] } })
  const error = vi.spyOn(console, 'error')
  // The list of another screen also gets the changes.
  void new ListController({ itemModel: User, apiService: 'goal/membersGoalDetailFetch' })
  const vm = new AssignTask('9', '1')
  await expect.poll(() => vm.loader.isReady).toBe(true)
  const [marco] = vm.aMembers

  site.next('goal/memberAssign', 'lose')
  site.next('goal/memberAssign', 'lose')
  await Promise.all([vm.assignMember(marco!), vm.assignMember(marco!)])
  expect(site.asked('goal/memberAssign').map(({ iAssigned }) => iAssigned)).toEqual([1, 0])
  expect(marco!.is_assigned).toBe('0')

  const reply = { aMembers: [{ user_id: '3', user_title: 'Marco', is_assigned: '1' }] }
  site.next('goal/milestoneTaskGet', { reply })
  await vm.loader.refresh()
  expect(marco!.is_assigned).toBe('1')
  expect(error).not.toHaveBeenCalled()
  error.mockRestore()
})
