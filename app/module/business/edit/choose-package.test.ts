import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { router } from '@/global/navigation/router'
import { keepInput } from '@/global/visit/restore-entered'
import choosePackage from './choose-package'

const aPackages = [{ iPackageId: 4 }, { iPackageId: 5 }]

it.each([
  ['somebody who has packages to choose from', { bIsCreator: 0, aPackages }, {}, 'personal/4'],
  ['somebody who adds a page for others to claim', { bIsCreator: 1, aPackages }, { sPurpose: 'claim' }, 'claim/4'],
  ['somebody who can only add pages for others to claim', { bIsCreator: 1, aPackages: false }, undefined, 'claim/0'],
  ['nobody if there are no packages', { bIsCreator: 0, aPackages: [] }, undefined, undefined],
  ['nobody if the response is empty', null, undefined, undefined],
])('leads %s to the second step', async (_who, reply, entered, path) => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const push = vi.spyOn(router, 'push').mockResolvedValue()
  push.mockClear()
  site.next('vtbusinesspages/form_add_step1', { reply })
  const form = choosePackage.make()
  await expect.poll(() => form.isReady || alert.mock.calls.length).toBeTruthy()
  if (entered) {
    Object.assign(form.data, entered)
    await form.save()
  }
  expect(push.mock.calls.filter(([to]) => String(to).includes('add'))).toEqual(
    path ? [[`/app/vtbusinesspages/add/${path}`]] : [],
  )
  expect(alert.mock.calls).toEqual(path ? [] : [['There are no packages']])
})

it.each([
  ['opens the second step again if it has unsaved texts', 5, [['/app/vtbusinesspages/add/personal/5']]],
  ['stays open if the package of the unsaved page is no longer offered', 9, []],
  ['opens nothing if the member has left before the packages load', 5, [], true],
])('%s', async (_what, iPackageId, path, hasLeft = false) => {
  const site = mockSite()
  const push = vi.spyOn(router, 'push').mockResolvedValue()
  push.mockClear()
  // A text that the second step has kept: the address of its screen, no window, and the name of the input.
  const place = `#/app/vtbusinesspages/add/personal/${iPackageId}  form`
  keepInput({ place, read: () => 'Tea house', write: () => {} })()
  site.next('vtbusinesspages/form_add_step1', { reply: { aPackages } })
  const scope = effectScope()
  const form = scope.run(() => choosePackage.make())!
  if (hasLeft) scope.stop()
  await expect.poll(() => form.isReady).toBe(true)
  expect(push.mock.calls).toEqual(path)
  // Takes over the text, so that the next test begins without one.
  keepInput({ place, read: () => undefined, write: () => {} })()
})
