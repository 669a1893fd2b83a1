import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { cancelTransfers } from '@/global/file/running-transfers'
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

it('uploads no cover twice after a connection has died between two of them', async () => {
  const site = mockSite()
  mockDialogs()
  vi.spyOn($history, 'back').mockReturnValue()
  const form = covers.make({ iBusinessId: '72' })
  await expect.poll(() => form.isReady).toBe(true)
  for (const name of ['a', 'b']) form.data.covers.add(`blob:http://localhost/#/${name}.jpg`)
  // The first cover arrives, but its response gets lost, and so does everything after it.
  site.next('vtbusinesspages/upload_cover', { change: () => void (site.always = 'lose') })
  await form.save()
  site.always = undefined
  await form.save()
  expect(site.calls.flatMap(({ files }) => files.map(({ name }) => name)).join()).toBe('a.jpg,b.jpg')
})

it('uploads a cancelled cover and one whose response got lost, although neither has arrived', async () => {
  const site = mockSite()
  mockDialogs()
  const back = vi.spyOn($history, 'back').mockReturnValue()
  back.mockClear()
  const form = covers.make({ iBusinessId: '72' })
  await expect.poll(() => form.isReady).toBe(true)
  for (const name of ['a', 'b']) form.data.covers.add(`blob:http://localhost/#/${name}.jpg`)
  site.next('vtbusinesspages/upload_cover', 'refuse')
  site.next('vtbusinesspages/upload_cover', { reply: new Promise(() => {}) })
  const saving = form.save()
  await expect.poll(() => site.asked('vtbusinesspages/upload_cover')).toHaveLength(2)
  cancelTransfers()
  await saving
  site.next('vtbusinesspages/upload_cover', 'lose')
  await form.save()
  await form.save()
  expect(back).toHaveBeenCalledOnce()
})

it('uploads a cover again whose request got lost, although a cancelled one has arrived that was removed since', async () => {
  const site = mockSite()
  mockDialogs()
  vi.spyOn($history, 'back').mockReturnValue()
  const form = covers.make({ iBusinessId: '72' })
  await expect.poll(() => form.isReady).toBe(true)
  const { length } = form.data.covers.items
  for (const name of ['a', 'b']) form.data.covers.add(`blob:http://localhost/#/${name}.jpg`)
  site.next('vtbusinesspages/upload_cover', { change: reply => (cancelTransfers(), reply) })
  await form.save()
  form.data.covers.remove(length)
  site.next('vtbusinesspages/upload_cover', 'lose')
  await form.save()
  await form.save()
  expect(site.calls.flatMap(({ files }) => files.map(({ name }) => name)).join()).toBe('a.jpg,b.jpg,b.jpg')
})
