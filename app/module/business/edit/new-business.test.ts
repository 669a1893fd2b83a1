import { expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing'
import { router } from '@/global/navigation/router'
import newBusiness from './new-business'

const aPackages = [{ iPackageId: 4 }, { iPackageId: 5 }]

it.each([
  ['somebody with packages', { bIsCreator: 0, aPackages }, {}, 'personal/4'],
  ['somebody who makes pages for others', { bIsCreator: 1, aPackages }, { sPurpose: 'claim' }, 'claim/4'],
  ['one of those without packages', { bIsCreator: 1, aPackages: false }, undefined, 'claim/0'],
  ['anybody else without packages', { bIsCreator: 0, aPackages: [] }, undefined, undefined],
])('leads %s on', async (_who, reply, entered, path) => {
  const site = useSite()
  const { alert } = useDialogs()
  const push = vi.spyOn(router, 'push').mockResolvedValue()
  push.mockClear()
  site.next('vtbusinesspages/form_add_step1', { reply })
  const form = newBusiness.make()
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
