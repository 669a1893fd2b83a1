import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { trackChange } from '@/global/request/changes'
import { $http2 } from '@/global/request/http2'
import { useDialogs, useSite } from '../../../site/testing'
import { ListController } from './ListController'
import type { ListSettings } from './list-settings'
import { Loader } from './Loader'
import { Model } from './Model'

const kept = new Map()
vi.mock('@/global/navigation/kept', () => ({ useKept: () => kept }))

it.each<[string, Partial<ListSettings<Model>>, boolean, number]>([
  ['stands as it was', {}, false, 1],
  ['is read again after a change', {}, true, 2],
  ['stands as it was all the same where its holder keeps it up to date', { stays: true }, true, 1],
  ['is read again where nothing may be kept', { cache: false }, false, 3],
])('a list that one comes back to %s', async (_how, settings, isChanged, times) => {
  kept.clear()
  const get = vi
    .spyOn($http2, 'get')
    .mockClear()
    .mockResolvedValue([{ id: 1 }])
  const visit = async (search?: object) => {
    const scope = effectScope()
    // An item's id comes from the address at first, and then from the site.
    const getQueryData = () => ({ iGroupId: search ? '7' : 7 })
    const all = { apiService: 'a/list', itemModel: Model, getQueryData, ...settings }
    const list = scope.run(() => new ListController(all))!
    if (!search) await list.loadMore()
    else if (!list.open()) list.onSearch(search)
    await vi.waitUntil(() => list.items.length)
    scope.stop()
    return list
  }
  await visit({ sSearch: 'a' })
  await visit()
  if (isChanged) await trackChange(Promise.resolve())
  const list = await visit()
  expect(list.listData).toMatchObject({ sSearch: 'a' })
  expect(get).toHaveBeenCalledTimes(times)
})

it('no longer shows what somebody else has deleted once the member was told so', async () => {
  vi.restoreAllMocks()
  kept.clear()
  const site = useSite()
  useDialogs()
  const visit = async () => {
    const scope = effectScope()
    const list = scope.run(() => new ListController({ apiService: 'poll/fetch', itemModel: Model }))!
    await list.loadMore()
    scope.stop()
    return list.items.map(item => (item as Model & { iPollId: number }).iPollId)
  }
  expect(await visit()).toContain(801)
  await site.handle({ api: 'poll/delete', method: 'POST', data: { iPollId: 801 }, token: 'sample-token' })
  const load = async () => {
    const loader = new Loader('poll/detail', { iPollId: 801 }, { stays: true })
    await vi.waitUntil(() => loader.isLost)
  }
  site.next('poll/detail', 'lose')
  await load()
  expect(await visit()).toContain(801)
  await load()
  expect(await visit()).not.toContain(801)
})
