import { expect, it } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing.ts'
import { UserPartner } from './user-partner'

it('does not show a goal as shared with one partner while it is being shared with another', async () => {
  const site = mockSite()
  mockDialogs()
  const open = async (iUserId: number) => {
    const reply = { user: { iUserId }, goalViewerShared: [{ id: 7, checked: false }] }
    site.next('goal/successPartnerGoal', { reply })
    const vm = new UserPartner(String(iUserId))
    await expect.poll(() => vm.isReady).toBe(true)
    return vm
  }
  const first = await open(2)
  site.next('goal/updatePartnerGoal', 'slow')
  const sharing = first.onCheckToggle(first.goalViewerShared[0]!)
  const second = await open(3)
  expect([first, second].map(vm => vm.goalViewerShared[0]!.checked)).toEqual([true, false])
  await sharing
})
