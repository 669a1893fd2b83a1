import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { $history } from '@/global/navigation/router'
import covers from './edit-covers'

it('sends nothing if no cover was changed, and uploads none until the removed ones are deleted', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const back = vi.spyOn($history, 'back').mockReturnValue()
  const open = async () => {
    const form = covers.make({ iBusinessId: '72' })
    await expect.poll(() => form.isReady).toBe(true)
    return form
  }
  const changes = () => site.calls.map(({ api }) => api).filter(api => /_cover$/.test(api))
  await (await open()).save()
  expect(back).toHaveBeenCalledOnce()
  expect(changes()).toEqual([])

  const form = await open()
  form.data.covers.remove(0)
  form.data.covers.add('new.jpg')
  site.next('vtbusinesspages/delete_cover', 'refuse')
  await form.save()
  expect(alert.mock.calls).toEqual([['The site refused this.']])
  expect(changes()).toEqual(['vtbusinesspages/delete_cover'])

  await form.save()
  expect(changes().slice(1)).toEqual(['vtbusinesspages/delete_cover', 'vtbusinesspages/upload_cover'])
  expect(back).toHaveBeenCalledTimes(2)
})
