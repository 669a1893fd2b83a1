import { expect, it, onTestFinished, vi } from 'vitest'
import type { Fault } from '../../../site/site'
import { mockDialogs, mockSite } from '../../../site/testing'
import { BaseController } from '@/global/base/base-controller'
import { ItemController } from '@/global/base/item/item-controller'
import { Model } from '@/global/base/item/model'
import { device } from '@/global/device/state'
import type { Sentence } from '@/global/language/language'
import { sendFile } from '@/global/file/upload'
import { Refusal, type Reply } from './reply'

it('reports refused and lost requests, but only changes once the screen has closed', async () => {
  const site = mockSite()
  const { alert, toast, ask } = mockDialogs()
  const vm = new BaseController()
  const undo = vi.fn()
  const api = 'notification/update'

  site.next(api, 'refuse')
  expect(await vm.send(api, {}, { undo })).toBeUndefined()
  expect(alert).toHaveBeenLastCalledWith('The site refused this.')
  site.next(api, { reply: { error_code: 1 } })
  await vm.send(api, {}, { undo })
  site.next(api, 'lose')
  await vm.send(api, {}, { undo })
  expect(alert.mock.calls.slice(1)).toEqual([
    ['This could not be sent. Please try again.'],
    ['No answer has come. This may have arrived already.'],
  ])
  expect(undo).toHaveBeenCalledTimes(3)
  expect(vm.isProcessing).toBe(false)

  site.next(api, { reply: { error_code: '0', message: 'Done.' } })
  const options = { toast: ({ message }: Reply) => message || 'It is saved.' }
  expect(await vm.send(api, {}, options)).toMatchObject({ message: 'Done.' })
  await vm.send(api, {}, options)
  expect(toast.mock.calls).toEqual([['Done.'], ['It is saved.']])

  const asked = site.asked(api).length
  ask.mockResolvedValueOnce(false)
  expect(await vm.send(api, {}, { ask: 'Sure?' })).toBeUndefined()
  expect(site.asked(api)).toHaveLength(asked)

  // A response without the token of a new session counts as failed.
  for (const reply of [{}, [], true, { token: '' }, { error_code: 0, message: 'OK' }]) {
    site.next(api, { reply })
    expect(await vm.send(api, {}, { replyNeeds: 'token' })).toBeUndefined()
  }
  site.next(api, { reply: { token: 'new' } })
  expect(await vm.send(api, {}, { replyNeeds: 'token' })).toEqual({ token: 'new' })
  alert.mockClear()

  site.next(api, 'refuse')
  const late = vm.send(api)
  vm.closed = true
  expect(await late).toBeUndefined()
  site.next(api, 'lose')
  await vm.send(api, {}, { title: 'Edit Event' })
  expect(alert.mock.calls).toEqual([
    ['Not done: The site refused this.'],
    ['Edit Event: No answer has come. This may have arrived already.'],
  ])

  // A failed load isn't reported to a member who has left its screen.
  vm.closed = false
  site.next(api, 'refuse')
  const load = vm.send(api, {}, { method: 'get' })
  vm.closed = true
  expect(await load).toBeUndefined()
  expect(alert).toHaveBeenCalledTimes(2)
})

const NOT_SENT = 'This could not be sent. Please try again.'
const UNSURE = 'No answer has come. This may have arrived already.'

it.each<[string, Fault, string, boolean?, boolean?]>([
  ['the reason of the site', 'refuse', 'The site refused this.'],
  ['the `failText`, if the site gives no reason', { reply: { error_code: 1 } }, 'Cannot create goal'],
  ['the `failText`, if the server rejects the request', { status: 413 }, 'Cannot create goal'],
  ['the reason of the server', { status: 413, text: '{"error_message":"Too large."}' }, 'Too large.'],
  ['that it never left the phone', 'lose', NOT_SENT, false],
  ['that it never left the Wi-Fi, where one must sign in first', { status: 511, text: '<h1>Welcome</h1>' }, NOT_SENT],
  ['that a firewall has stopped it', { status: 403, text: '<h1>Forbidden</h1>' }, NOT_SENT],
  ['that nobody knows, without an answer', 'lose', UNSURE],
  ['that nobody knows, although the phone is offline by now', 'lose', UNSURE, true, false],
  ['that nobody knows, if the server has given up waiting for the site', { status: 504 }, UNSURE],
  ['that nobody knows, if the answer is cut off', { status: 200, text: '{"goal_id":7,"sTi' }, UNSURE],
])('the member reads %s', async (_what, fault, text, isOnline = true, isOnlineThen = isOnline) => {
  const site = mockSite()
  const { alert } = mockDialogs()
  onTestFinished(() => void (device.isOnline = true))
  const vm = new BaseController()
  const api = 'goal/goalPersonalCreate'
  const failText = 'Cannot create goal'
  const request = () => sendFile(api, 'file:///photo.jpg', {}, { failText })
  for (const options of [{ failText }, { request }] as const) {
    site.next(api, fault)
    device.isOnline = isOnline
    const sent = vm.send(api, {}, options)
    await expect.poll(() => site.asked(api)).toHaveLength(alert.mock.calls.length + 1)
    device.isOnline = isOnlineThen
    await sent
  }
  expect(alert.mock.calls).toEqual([[text], [text]])
})

it('sends a repeated action once, in the order of the taps, also when the screen has closed since the question', async () => {
  const site = mockSite()
  const { ask } = mockDialogs()
  const vm = new BaseController()
  ask.mockImplementationOnce(async () => (vm.closed = true))
  site.next('friend/confirm', 'slow')
  const tap = (iUserId: number, api = 'friend/confirm', ask?: Sentence) => vm.send(api, { iUserId }, { ask })
  const taps = [tap(2, undefined, 'Sure?'), tap(3), tap(2), tap(3), tap(2, 'friend/deny'), tap(2)]
  expect(vm.isProcessing).toBe(true)
  await Promise.all(taps)
  expect(vm.isProcessing).toBe(false)
  const sent = site.calls.map(({ api, data }) => `${api} ${data.iUserId}`)
  expect(sent).toEqual(['friend/confirm 2', 'friend/confirm 3', 'friend/deny 2', 'friend/confirm 2'])
})

it('keeps the order of the taps also for an item that is shown twice', async () => {
  const site = mockSite()
  mockDialogs()
  const [inList, onPage] = [1, 2].map(() => new ItemController(Model.from({ id: 7, sModelType: 'event' })))
  const taps = [inList!.changeItem({ api: 'event/accept' }), onPage!.changeItem({ api: 'event/reject' })]
  expect(site.calls.map(({ api }) => api)).toEqual(['event/accept'])
  await Promise.all(taps)
  expect(site.asked('event/reject')).toHaveLength(1)
})

it('waits for an earlier action on a new item, which has got its id only since', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new ItemController(Model.from({ sModelType: 'blog' }))
  const { item } = vm
  const taps = [vm.send('blog/publish', {}, { record: item })]
  item.merge({ id: 7 })
  taps.push(vm.changeItem({ api: 'blog/delete' }))
  expect(site.calls.map(({ api }) => api)).toEqual(['blog/publish'])
  await Promise.all(taps)
  expect(site.asked('blog/delete')).toHaveLength(1)
})

it('waits for all earlier actions on the same item, also if its id is a text from an address', async () => {
  const site = mockSite()
  mockDialogs()
  const [page, window] = [new BaseController(), new BaseController()]
  const getAsked = () => site.calls.map(({ api }) => api)
  let before: string[] = []
  const answerLate = async () => {
    await taps[1]
    await new Promise(done => setTimeout(done))
    before = getAsked()
  }
  site.next('event/accept', { change: answerLate })
  const taps = [
    page.send('event/accept', { iEventId: 7 }),
    window.send('group/join', { iGroupId: 2 }),
    window.send('event/reject', { iEventId: '7' }),
  ]
  await Promise.all(taps)
  expect(before).toEqual(['event/accept', 'group/join'])
  expect(getAsked()).toEqual([...before, 'event/reject'])
})

const leave = (vm: BaseController) => (vm.closed = true)

it.each([
  ['goes on when the member has left, and is sent only once', leave, {}, 1, []],
  ['tells a member who has left that it has failed', leave, { error_code: 1 }, 0, ['Not done: Nobody is there']],
])('an action of several steps %s', async (_what, happens, found, times, told) => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const vm = new BaseController()
  const findFriend = async () => {
    if (!(await vm.send('friend/fetch', {}, { kind: 'load' }))) throw new Refusal('Nobody is there')
    return { iUserId: 2 }
  }
  site.next('friend/fetch', { change: () => (happens(vm), found) })
  const tap = () => vm.send('friend/confirm', findFriend)
  const answers = await Promise.all([tap(), tap()])
  expect(answers.filter(Boolean)).toHaveLength(times)
  expect(site.asked('friend/confirm')).toEqual(Array(times).fill({ iUserId: 2 }))
  expect(alert.mock.calls.flat()).toEqual(told)
})
