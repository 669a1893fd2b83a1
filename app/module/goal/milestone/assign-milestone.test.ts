import { expect, it } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing.ts'
import { GoalMilestoneAssignCtrl } from './assign-milestone'

it('shows what the site knows after quick taps that never reached it', async () => {
  const site = useSite()
  useDialogs()
  site.next('goal/milestoneTaskGet', { reply: { aMembers: [{ user_id: 3, user_title: 'Marco', is_assigned: '0' }] } })
  const vm = new GoalMilestoneAssignCtrl('9', '1')
  await expect.poll(() => vm.loader.isReady).toBe(true)
  const [marco] = vm.aMembers

  site.next('goal/memberAssign', 'lose')
  site.next('goal/memberAssign', 'lose')
  await Promise.all([vm.assignMember(marco!), vm.assignMember(marco!)])
  expect(site.asked('goal/memberAssign').map(({ iAssigned }) => iAssigned)).toEqual([1, 0])
  expect(marco!.is_assigned).toBe('0')
})
