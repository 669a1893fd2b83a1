import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing'
import { startSession } from '@/global/session/session'
import { $viewer } from '@/global/session/viewer'
import { EditPicture } from './edit-picture'

vi.mock('@/global/file/camera', () => ({ getPicture: async () => 'blob:me.jpg' }))

it('shows the new picture everywhere, also if its screen was left before the site had it', async () => {
  const site = useSite()
  const { alert } = useDialogs()
  startSession({ token: 'sample-token', iUserId: 1, imgIcon: 'old' })
  const scope = effectScope()
  const vm = scope.run(() => new EditPicture('1', false))!
  await expect.poll(() => vm.imgSrc).toBeTruthy()
  site.next('user/edit_avatar', 'lose')
  await vm.save()
  expect(alert).toHaveBeenCalledWith('Can not upload file. Please try again later')
  const saved = vm.save()
  scope.stop()
  await saved
  expect($viewer.get('imgIcon')).toContain('me.jpg')
})
