import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { startSession } from '@/global/session/session'
import { $viewer } from '@/global/session/viewer'
import editInfo from './edit-info'

it('never opens for details that have not come, which a save would replace', async () => {
  const site = mockSite()
  site.next('user/detail', { reply: {} })
  const form = editInfo.make({ iUserId: '1' })
  await expect.poll(() => form.hasLoadFailed).toBe(true)
  expect(form.isReady).toBe(false)
  await form.load()
  expect(form.data.first_name).toBe('Joana')
})

it('a late answer to a save holds for a member who left the screen', async () => {
  mockSite()
  mockDialogs()
  startSession({ token: 'sample-token', iUserId: 1, profile: { first_name: 'Joana' } })
  const scope = effectScope()
  const form = scope.run(() => editInfo.make({ iUserId: '1' }))!
  await expect.poll(() => form.isReady).toBe(true)
  form.data.first_name = 'Jo'
  const saved = form.save()
  scope.stop()
  await saved
  expect($viewer.get('profile')?.first_name).toBe('Jo')
})
