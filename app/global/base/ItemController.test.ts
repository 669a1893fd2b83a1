import { expect, it, vi } from 'vitest'
import { useDialogs } from '../../../site/testing'
import { $http2 } from '@/global/request/http2'
import { ItemController } from './ItemController'
import { Model } from './Model'

class Group extends Model {
  override idAttribute = 'iGroupId'
  declare state?: string
}

it.each([
  ['event_data', { event_data: { state: 'new' }, result: false }, 'new'],
  ['result', { result: { state: 'new' } }, 'new'],
  ['aItem', { event_data: null, aItem: { state: 'new' } }, 'new'],
  ['nothing', { message: 'Done' }, 'old'],
  ['a refusal', { error_code: 1, result: { state: 'new' } }, 'old'],
])('takes over what the site answers about an item: %s', async (_what, reply, state) => {
  const post = vi.spyOn($http2, 'post').mockResolvedValue(reply)
  const { ask } = useDialogs()
  const vm = new ItemController(Group.from({ iGroupId: 7, state: 'old' }))
  const next = vi.fn()
  await vm.change({ api: 'group/join', data: { iRole: 2 }, ask: 'Would you like to join this group?', next })
  expect(post.mock.calls[0]!.slice(0, 2)).toEqual(['group/join', { iGroupId: 7, iRole: 2 }])
  expect(ask).toHaveBeenCalledWith('Would you like to join this group?')
  expect(vm.item.state).toBe(state)
  expect(next).toHaveBeenCalledTimes('error_code' in reply ? 0 : 1)
  vi.restoreAllMocks()
})
