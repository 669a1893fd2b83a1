import { expect, it, vi } from 'vitest'
import { mockDialogs } from '../../../../site/testing'
import { trackChange } from '@/global/request/changes'
import { $http2 } from '@/global/request/http2'
import { Refusal } from '@/global/request/reply'
import { $viewer } from '@/global/session/viewer'
import { keepInput } from '@/global/visit/restore-entered'
import { ItemController } from './item-controller'
import { ListController } from '../list/list-controller'
import { Model } from './model'

class Group extends Model {
  override idAttribute = 'iGroupId'
  declare state?: string
}

const answerWith = async (reply: object) => {
  if (reply instanceof Error) throw reply
  return reply
}

it.each([
  ['event_data', { event_data: { state: 'new' }, result: false }, 'new'],
  ['result', { result: { state: 'new' } }, 'new'],
  ['aItem', { event_data: null, aItem: { state: 'new' } }, 'new'],
  ['nothing', { message: 'Done' }, 'old'],
  ['a refusal', new Refusal('No', { result: { state: 'new' } }), 'old'],
])('updates the item with the fields in the response: %s', async (_what, reply, state) => {
  const post = vi.spyOn($http2, 'post').mockImplementation(async () => answerWith(reply))
  const { ask } = mockDialogs()
  const vm = new ItemController(Group.from({ iGroupId: 7, state: 'old' }))
  const next = vi.fn()
  await vm.changeItem({ api: 'group/join', data: { iRole: 2 }, ask: 'Would you like to join this group?', next })
  expect(post.mock.calls[0]!.slice(0, 2)).toEqual(['group/join', { iGroupId: 7, iRole: 2 }])
  expect(ask).toHaveBeenCalledWith('Would you like to join this group?')
  expect(vm.item.state).toBe(state)
  expect(next).toHaveBeenCalledTimes(reply instanceof Error ? 0 : 1)
  vi.restoreAllMocks()
})

it.each([
  ['change', {}],
  ['change', new Refusal()],
  ['send', {}],
] as const)('reloads the open lists with the item after an action: %s, %o', async (way, reply) => {
  let answer = (_reply: object) => {}
  vi.spyOn($http2, 'post').mockImplementation(() => trackChange(new Promise(done => (answer = done))))
  const open = async () => {
    const load = vi.fn(async () => [{ iGroupId: 7 }])
    await new ListController({ itemModel: Group, load }).loadMore()
    return load
  }
  const { alert } = mockDialogs()
  const before = await open()
  const vm = new ItemController(Group.from({ iGroupId: 7 }))
  const change = way === 'send' ? vm.send('group/approve') : vm.changeItem({ api: 'group/approve' })
  const meanwhile = await open()
  meanwhile.mockRejectedValue(new Error('lost'))
  answer(answerWith(reply))
  await change
  await expect.poll(() => [before, meanwhile].map(load => load.mock.calls.length)).toEqual([2, 2])
  // There's no alert about the failed reload, because the member hasn't asked for it.
  expect(alert).toHaveBeenCalledTimes(reply instanceof Error ? 1 : 0)
  vi.restoreAllMocks()
})

it("shows the age of a new item even if the phone's clock is slow", () => {
  const ages = (seconds: number) => {
    const record = Group.from({ iTimeStamp: Date.now() / 1000 + seconds })
    return record.fromNow()
  }
  expect(ages(-7200)).toBe('2 hours ago')
  expect(ages(7200)).toBe('a few seconds ago')
})

it.each([
  [{ user: { id: 1 } }, true, 'user/1'],
  [{ user: { id: 1, type: 'group' } }, false, 'group/1'],
  // The member has posted it in the name of the group.
  [{ iUserId: '1', user: { id: 42, type: 'group' } }, true, 'group/42'],
])('knows its author and the address of their page: %j', (fields, isMine, address) => {
  $viewer.set({ iUserId: 1 })
  const record = Group.from(fields)
  expect([record.isOwner(), record.getPosterUrl()]).toEqual([isMine, `#/app/${address}`])
})

it('has no description if the text contains only tags', () => {
  const read = (sDescription: string) => Group.from({ sDescription }).getDescription()
  expect(['<p><br></p>', '<p>Tea</p>'].map(read)).toEqual(['', '<p>Tea</p>'])
})

it('keeps its id if a response lacks it', () => {
  const record = Group.from({ iGroupId: 5 }).merge({ iGroupId: 5, sTitle: 'Runners' })
  expect(record.replaceFields({ bCanEdit: true }).getId()).toBe(5)
})

it('leads to an unfinished message that was begun before the group was renamed', () => {
  const { item, messageAddress } = new ItemController(Group.from({ sModelType: 'group', iGroupId: 7, sTitle: 'Owls' }))
  expect(messageAddress).toBe('#/app/messages/add/group/7/Owls')
  const leaveForm = keepInput({ place: `${messageAddress}  Compose`, read: () => 'Hello', write() {} })
  leaveForm()
  item.sTitle = 'Night owls'
  expect(new ItemController(item).messageAddress).toBe(messageAddress)
})
