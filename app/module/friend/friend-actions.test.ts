import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { $http2 } from '@/global/request/http2'
import { User } from '@/module/user/user'
import { FriendActions, friendActions } from './friend-actions'

const all = { isFriend: true, isSentRequest: true, isSentRequestBy: true }
const none = { isFriend: false, isSentRequest: false, isSentRequestBy: false }

it.each([
  ['add', 'friend/add', { ...all, isSentRequestBy: false }],
  ['remove', 'friend/delete', none],
  ['accept', 'friend/confirm', { ...none, isFriend: true }],
  ['deny', 'friend/deny', none],
  ['cancel', 'friend/cancelrequest', none],
  ['block', 'user/block', { ...none, isBlocked: true }],
  ['unblock', 'user/unblock', { ...none, isBlocked: false }],
] as const)('%s asks for confirmation, and changes the member after the response', async (name, api, after) => {
  const { ask } = mockDialogs()
  ask.mockResolvedValueOnce(false)
  const post = vi.spyOn($http2, 'post').mockResolvedValue({})
  const item = User.from({ iUserId: 5, ...all })
  const vm = new FriendActions(item)

  await vm.changeRelation(name)
  expect(post).not.toHaveBeenCalled()
  await vm.changeRelation(name)
  expect(post.mock.calls.map(([path, data]) => [path, data])).toEqual([[api, { iUserId: 5 }]])
  expect(item).toMatchObject(after)
  expect(ask).toHaveBeenLastCalledWith(friendActions[name].ask)
  vi.restoreAllMocks()
})

it('sends different actions in the order of the taps, and a repeated one once', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new FriendActions(User.from({ iUserId: 9, isSentRequestBy: true }))
  site.next('friend/confirm', 'slow')
  await Promise.all([vm.changeRelation('accept'), vm.changeRelation('accept'), vm.changeRelation('block')])
  expect(site.calls.map(({ api }) => api)).toEqual(['friend/confirm', 'user/block'])
  expect(vm.item).toMatchObject({ ...none, isBlocked: true })
})
