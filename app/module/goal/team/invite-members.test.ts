import { modalController } from '@ionic/vue'
import { expect, it, vi } from 'vitest'
import { mockSite } from '../../../../site/testing.ts'
import { InviteMembers } from './invite-members'

it('does not send the invitations again before the confirmation is shown', async () => {
  const site = mockSite()
  const popup = vi.spyOn(modalController, 'create').mockReturnValue(new Promise(() => {}))
  const vm = new InviteMembers('1')
  vm.emails[0] = 'ana@example.com'
  void vm.sendInvite()
  await expect.poll(() => popup).toHaveBeenCalled()
  await vm.sendInvite()
  expect(site.asked('goal/sendInvite')).toHaveLength(1)
})
