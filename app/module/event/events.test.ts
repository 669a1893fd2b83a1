import { expect, it, vi } from 'vitest'
import { mockSite } from '../../../site/testing'
import { getFields } from '@/global/base/form/form-settings'
import { Events } from './events'

vi.mock('@/global/device/position', () => ({ getPosition: async () => ({ latitude: 38.7, longitude: -9.1 }) }))

it("sends the phone's position as soon as it's known, even if the member has searched before that", async () => {
  const site = mockSite()
  const { list, settings, draft, onSearch } = new Events('upcoming')
  const { load, fields } = settings.search!
  draft.sSearch = 'e'
  onSearch()
  await expect.poll(() => list.isLoading).toBe(false)

  load!.onReply!({ isAdvEvents: 1 })
  await expect.poll(() => getFields(fields!, draft, {})[1]!.options).toContainEqual(['distance', 'Distance'])
  await list.loadMore()
  await list.refresh()
  const sent = site
    .asked('event/get')
    .map(({ iPage, sSearch, lat, long, within }) => [iPage, sSearch, lat, long, within])
  expect(sent).toEqual([
    ['1', 'e', '0', '0', '0'],
    ['2', 'e', '38.7', '-9.1', '20033'],
    ['1', 'e', '38.7', '-9.1', '20033'],
  ])
})
