import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { startSession } from '@/global/session/session'
import { $viewer } from '@/global/session/viewer'
import { confirmDiscard } from '@/global/visit/entered'
import { EditPicture } from './edit-picture'

const getPicture = vi.hoisted(() => vi.fn<() => Promise<string | undefined>>().mockResolvedValue('blob:me.jpg'))
vi.mock('@/global/file/camera', () => ({ getPicture }))

it('shows the new picture everywhere, also if its screen was left before the site had it', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  startSession({ token: 'sample-token', iUserId: 1, imgIcon: 'old' })
  const scope = effectScope()
  const vm = scope.run(() => new EditPicture('1', false))!
  await expect.poll(() => vm.imgSrc).toBeTruthy()
  site.next('user/edit_avatar', { status: 413 })
  await vm.save()
  expect(alert).toHaveBeenCalledWith('Can not upload file. Please try again later')
  const saved = vm.save()
  scope.stop()
  await saved
  expect($viewer.get('imgIcon')).toContain('me.jpg')
})

it('asks before a picked photo goes, until the site has it', async () => {
  mockSite()
  const { ask } = mockDialogs()
  startSession({ token: 'sample-token', iUserId: 1 })
  const vm = new EditPicture('1', true)
  await expect.poll(() => vm.imgSrc).toBeTruthy()
  // The member is still asked while they are picking another picture.
  getPicture.mockReturnValueOnce(new Promise(() => {}))
  void vm.pickPicture()
  ask.mockResolvedValueOnce(false)
  expect(await confirmDiscard()).toBe(false)
  await vm.save()
  expect(await confirmDiscard()).toBe(true)
  expect(ask).toHaveBeenCalledOnce()
})

it('goes back if no picture is picked, but keeps the one that is there', async () => {
  const vm = new EditPicture('1', false)
  const goBack = vi.spyOn(vm, 'goBack').mockReturnValue()
  await expect.poll(() => vm.imgSrc).toBeTruthy()
  getPicture.mockResolvedValue(undefined)
  await vm.pickPicture()
  expect([vm.imgSrc, goBack.mock.calls.length]).toEqual(['blob:me.jpg', 0])
  vm.imgSrc = ''
  await vm.pickPicture()
  expect(goBack).toHaveBeenCalledOnce()
})
