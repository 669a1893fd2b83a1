import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { useSite } from '../../../../site/testing'
import { $modal } from '@/global/dialog/modal'
import { $history } from '@/global/navigation/router'
import { UserDiscoverAllCtrl } from './discover'

it.each([
  ['leads back', false, 1],
  ['leads nowhere once the screen was left', true, 0],
])('a lost reply %s', async (_what, isLeft, times) => {
  useSite().next('user/getDiscoverAll', 'lose')
  vi.spyOn($modal, 'alert').mockResolvedValue()
  const back = vi
    .spyOn($history, 'back')
    .mockReset()
    .mockReturnValue(undefined as never)
  const scope = effectScope()
  const vm = scope.run(() => new UserDiscoverAllCtrl())!
  if (isLeft) scope.stop()
  await vi.waitUntil(() => !vm.isProcessing)
  await Promise.resolve()
  expect(back).toHaveBeenCalledTimes(times)
})
