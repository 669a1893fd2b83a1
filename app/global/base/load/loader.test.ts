import { effectScope, nextTick } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { device } from '@/global/device/state'
import { $history } from '@/global/navigation/router'
import { isScreenReloading } from '@/global/request/auto-reload'
import { trackChange } from '@/global/request/changes'
import { HttpError, Refusal } from '@/global/request/reply'
import { send } from '@/global/request/send'
import { itemDeleted } from '../item/item-events'
import { Form } from '../form/form'
import { ListController } from '../list/list-controller'
import { ItemLoader } from './item-loader'
import { Loader } from './loader'
import { Model } from '../item/model'

const api = 'user/getDiscoverAll'

it('offers “Try again” after a lost response, and keeps the old data when a refresh fails', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const back = vi.spyOn($history, 'back').mockReturnValue()
  site.next(api, 'lose')
  const onReply = vi.fn()
  const loader = new Loader(api, {}, { onReply })
  await expect.poll(() => loader.hasLoadFailed).toBe(true)
  site.next(api, 'lose')
  await loader.refresh()
  expect(loader.hasLoadFailed).toBe(true)

  await loader.load()
  expect(loader).toMatchObject({ isReady: true, hasLoadFailed: false })
  site.next(api, 'lose')
  await loader.refresh()
  expect(loader).toMatchObject({ isReady: true, hasLoadFailed: false })
  expect(onReply).toHaveBeenCalledTimes(1)
  expect(alert).toHaveBeenCalledTimes(1)

  // The response lacks something that the screen needs.
  vi.spyOn(console, 'error').mockReturnValue()
  onReply.mockImplementationOnce(() => {
    throw new TypeError()
  })
  await loader.refresh()
  expect(alert).toHaveBeenCalledTimes(2)

  // A reload in the background fails without an alert, but not if the member has asked for one meanwhile.
  site.next(api, 'lose')
  site.next(api, 'lose')
  void loader.reloadIfOutdated(true)
  while (!loader.isLoading) await nextTick()
  await loader.refresh()
  expect(alert).toHaveBeenCalledTimes(3)
  expect(back).not.toHaveBeenCalled()
  vi.restoreAllMocks()
})

it.each([
  ['leads to the previous screen', { isLeft: false, hasPrev: true }, 1, false],
  ['offers “Try again” if there is no previous screen', { isLeft: false, hasPrev: false }, 0, true],
  ['leads nowhere if the member has left the screen', { isLeft: true, hasPrev: true }, 0, false],
])('a refusal %s', async (_what, { isLeft, hasPrev }, times, hasLoadFailed) => {
  mockSite().next(api, 'refuse')
  mockDialogs()
  vi.spyOn($history, 'hasPrev').mockReturnValue(hasPrev)
  const back = vi.spyOn($history, 'back').mockReturnValue()
  const scope = effectScope()
  const loader = scope.run(() => new Loader(api))!
  if (isLeft) scope.stop()
  await expect.poll(() => loader.isLoading).toBe(false)
  await Promise.resolve()
  expect([back.mock.calls.length, loader.hasLoadFailed]).toEqual([times, hasLoadFailed])
  vi.restoreAllMocks()
})

it.each([
  ['repeats a request that was lost while the phone slept', new HttpError(), 2, true],
  ['does not repeat a request that was refused while the phone slept', new Refusal(), 1, true],
  ['does not repeat it either if there is no previous screen', new Refusal(), 1, false],
])('%s', async (_what, error, times, hasPrev) => {
  mockSite()
  mockDialogs()
  vi.spyOn($history, 'hasPrev').mockReturnValue(hasPrev)
  vi.spyOn($history, 'back').mockReturnValue()
  let fail = () => {}
  const request = vi.fn(() => new Promise((_, reject) => (fail = () => reject(error))))
  const scope = effectScope()
  scope.run(() => new Loader(api, {}, { request }))
  for (device.isInBackground of [true, false]) await nextTick()
  fail()
  await new Promise(done => setTimeout(done, 20))
  expect(request).toHaveBeenCalledTimes(times)
  scope.stop()
  fail()
  vi.restoreAllMocks()
})

it('reloads after a change, and never shows the state before it again', async () => {
  const site = mockSite()
  mockDialogs()
  const onReply = vi.fn()
  const loader = new Loader(api, {}, { onReply })
  await expect.poll(() => loader.isReady).toBe(true)
  await loader.reloadIfOutdated()
  expect(onReply).toHaveBeenCalledTimes(1)

  await loader.send('user/follow', { iUserId: 3 })
  site.next(api, 'slow')
  const late = loader.reloadIfOutdated()
  await loader.send('user/unfollow', { iUserId: 3 }, { busyField: false })
  expect([onReply.mock.calls.length, isScreenReloading()]).toEqual([1, true])
  // Another screen doesn't show that this one is being reloaded.
  loader.closed = true
  expect(isScreenReloading()).toBe(false)
  loader.closed = false
  await late
  expect([onReply.mock.calls.length, isScreenReloading()]).toEqual([2, false])

  site.next('user/follow', 'slow')
  void loader.send('user/follow', { iUserId: 3 }, { busyField: false })
  await loader.reloadIfOutdated()
  expect(onReply).toHaveBeenCalledTimes(3)

  site.next(api, 'slow')
  const refreshing = loader.refresh()
  await loader.send('user/unfollow', { iUserId: 3 }, { busyField: false })
  await refreshing
  expect(onReply).toHaveBeenCalledTimes(4)

  // If a change is still being sent, a new loader shows the data right away, and reloads it after the change.
  site.next('user/follow', 'slow')
  void loader.send('user/follow', { iUserId: 3 }, { busyField: false })
  const early = vi.fn()
  const asked = site.asked(api).length
  void new Loader(api, {}, { onReply: early })
  await expect.poll(() => early).toHaveBeenCalledTimes(2)
  expect(site.asked(api)).toHaveLength(asked + 2)
})

it.each(['before', 'after'])(
  'shows a change made %s another one that takes minutes, and that one as soon as it is done',
  async when => {
    vi.useFakeTimers({ toFake: ['setTimeout'] })
    onTestFinished(() => void vi.useRealTimers())
    mockSite()
    const onReply = vi.fn()
    const loader = new Loader(api, {}, { onReply })
    await expect.poll(() => loader.isReady).toBe(true)
    let answer = () => {}
    if (when === 'before') await trackChange(Promise.resolve())
    void trackChange(new Promise<void>(done => (answer = done)))
    if (when === 'after') await trackChange(Promise.resolve())
    void loader.reloadIfOutdated()
    await vi.advanceTimersByTimeAsync(3000)
    await expect.poll(() => onReply).toHaveBeenCalledTimes(2)
    answer()
    await expect.poll(() => onReply).toHaveBeenCalledTimes(3)
  },
)

it('reloads until it shows the last of many changes', async () => {
  const site = mockSite()
  mockDialogs()
  // During each request, the member makes another change, which arrives first.
  const change = async (page: unknown) => {
    await send('user/follow', { iUserId: 3 })
    return page
  }
  for (let n = 0; n < 4; n++) site.next(api, { change })
  void new Loader(api, {}, { cache: false })
  await expect.poll(() => site.asked(api)).toHaveLength(5)
})

it('shows a change even if the first reload after it was lost', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const site = mockSite()
  const onReply = vi.fn()
  const loader = new Loader(api, {}, { onReply })
  await expect.poll(() => loader.isReady).toBe(true)
  site.next(api, 'lose')
  await loader.send('user/follow', { iUserId: 3 })
  await loader.reloadIfOutdated()
  expect(onReply).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(5000)
  expect(onReply).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

it.each([
  ['a screen', () => new Loader('friend/fetch', {}, { cache: false })],
  [
    'a list',
    () => {
      const list = new ListController({ apiService: 'friend/fetch', itemModel: Model, cache: false })
      void list.loadMore()
      return list
    },
  ],
])('loads %s by itself once the connection is back, but does not try for ever', async (_what, open) => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const site = mockSite()
  mockDialogs()
  const countRequestsAfter = async (seconds: number) => {
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    return site.asked('friend/fetch').length
  }
  site.always = { status: 200, text: '<!doctype html><h1>Welcome to our Wi-Fi</h1>' }
  const vm = open()
  expect(await countRequestsAfter(1)).toBe(1)
  expect(await countRequestsAfter(3600)).toBe(4)
  expect(vm.hasLoadFailed).toBe(true)

  // Nothing is requested for a screen that the member has left.
  const left = open()
  await countRequestsAfter(1)
  left.closed = true
  expect(await countRequestsAfter(3600)).toBe(5)

  const recovering = open()
  await countRequestsAfter(1)
  site.always = undefined
  expect(await countRequestsAfter(4)).toBe(7)
  expect(recovering.hasLoadFailed).toBe(false)
})

it.each([
  ['goes back once', true, 1],
  ['offers “Try again”', false, 0],
])(
  '%s if the server refuses what was lost before, and does not ask it again and again',
  async (_what, hasPrev, times) => {
    vi.useFakeTimers({ toFake: ['setTimeout'] })
    onTestFinished(() => void vi.useRealTimers())
    mockDialogs()
    vi.spyOn($history, 'hasPrev').mockReturnValue(hasPrev)
    const back = vi.spyOn($history, 'back').mockReturnValue()
    const errors = [new HttpError()]
    const request = vi.fn(async () => {
      await new Promise(done => setTimeout(done, 100))
      throw errors.pop() ?? new Refusal()
    })
    const loader = new Loader(api, {}, { request })
    await vi.advanceTimersByTimeAsync(10_000)
    expect([request.mock.calls.length, back.mock.calls.length, loader.hasLoadFailed]).toEqual([2, times, !hasPrev])
    vi.restoreAllMocks()
  },
)

it('tells only once that the server can not be reached while a weak network comes and goes', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  onTestFinished(() => void (device.network = undefined))
  site.always = 'lose'
  const unreachableText = 'Can not load emoticons from server'
  const loader = new Loader(api, {}, { unreachableText })
  for (device.network of ['wifi', '', 'wifi', 'cellular']) await new Promise(done => setTimeout(done, 10))
  expect(alert.mock.calls.filter(([text]) => text === unreachableText)).toHaveLength(1)
  site.always = undefined
  device.network = 'wifi'
  await expect.poll(() => loader.isReady).toBe(true)
})

it('sends only one request at a time when a screen with many parts tries again', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const requests: (() => void)[] = []
  const request = () => new Promise((_, reject) => requests.push(() => reject(new HttpError())))
  for (let i = 0; i < 20; i++) void new Loader(api, {}, { request })
  for (const fail of requests.splice(0)) fail()
  await vi.advanceTimersByTimeAsync(4000)
  expect(requests).toHaveLength(1)
  requests[0]!()
  await vi.advanceTimersByTimeAsync(0)
  expect(requests).toHaveLength(2)
})

it('shows a change that was sent only after the member had left its screen', async () => {
  mockSite()
  mockDialogs()
  const onReply = vi.fn()
  const loader = new Loader(api, {}, { onReply })
  await expect.poll(() => loader.isReady).toBe(true)
  await send('user/follow', { iUserId: 3 }, { isClosed: () => true })
  await expect.poll(() => onReply).toHaveBeenCalledTimes(2)
})

it.each(['refresh', 'reloadIfOutdated'] as const)('sends only one request if the server refuses a %s', async way => {
  const site = mockSite()
  mockDialogs()
  const loader = new Loader(api, {}, { staysOnRefusal: true })
  await expect.poll(() => loader.isReady).toBe(true)
  const asked = site.asked(api).length
  site.always = 'refuse'
  if (way === 'reloadIfOutdated') await loader.send('user/follow', { iUserId: 3 })
  await loader[way]()
  await new Promise(done => setTimeout(done, 20))
  expect(site.asked(api)).toHaveLength(asked + 1)
})

it.each([
  ['an item', {}, () => new ItemLoader(Model.from({ id: 71 }), api)],
  ['a required field', { message: 'OK' }, () => new Loader(api, {}, { replyNeeds: 'mentors' })],
  [
    'the values that a form edits',
    [],
    () => new Form({ load: { api }, fill: ({ title }) => ({ title }), fields: [], api }),
  ],
])('offers “Try again” if the response lacks %s', async (_what, reply, open) => {
  vi.spyOn(console, 'error').mockReturnValue()
  mockSite().next(api, { reply })
  const loader = open()
  await expect.poll(() => loader.hasLoadFailed).toBe(true)
  await loader.load()
  expect(loader.isReady).toBe(true)
  vi.restoreAllMocks()
})

it('reloads an item after a part of it was deleted, but not after the item itself was', async () => {
  const site = mockSite()
  mockDialogs()
  const loader = new ItemLoader(Model.from({ id: 71 }), 'vtbusinesspages/detail', { idName: 'iBusinessId' })
  await expect.poll(() => loader.isReady).toBe(true)
  const countAsked = () => site.asked('vtbusinesspages/detail').length
  await loader.send('photo/delete', { iPhotoId: 1 })
  // A part may have the same id as the item, such as the first post of a topic. Without a type, the classes tell them apart.
  class Part extends Model {}
  itemDeleted.emit(Part.from({ id: 71 }))
  await expect.poll(countAsked).toBe(2)
  await loader.reloadIfOutdated()
  await loader.send('vtbusinesspages/delete')
  itemDeleted.emit(loader.item)
  await new Promise(done => setTimeout(done, 20))
  expect(countAsked()).toBe(2)
})

it('removes the fields of an item that the server no longer sends', async () => {
  const site = mockSite()
  for (const reply of [{ iRsvp: 2, bCanView: false }, { sTitle: 'Cold swim' }]) site.next(api, { reply })
  const loader = new ItemLoader(Model.from({ id: 71 }), api)
  await expect.poll(() => loader.isReady).toBe(true)
  // The response to a change is merged like this.
  loader.item.merge({ bOnRequest: true })
  await loader.refresh()
  expect(loader.item).toEqual(Model.from({ id: 71, sTitle: 'Cold swim' }))
})

it.each([
  ['says only once that an item is gone', 'refuse', 1],
  ['does not say that an item could not be reloaded', 'lose', 0],
] as const)('%s, and keeps showing the item', async (_what, fault, times) => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const loader = new ItemLoader(Model.from({ id: 71 }), 'vtbusinesspages/detail', { idName: 'iBusinessId' })
  await expect.poll(() => loader.isReady).toBe(true)
  for (let n = 0; n < 2; n++) {
    for (let n = 0; n < 2; n++) site.next('vtbusinesspages/detail', fault)
    await loader.send('user/follow', { iUserId: 3 })
    await loader.reloadIfOutdated()
  }
  expect(alert).toHaveBeenCalledTimes(times)
  expect(loader.isReady).toBe(true)
})

it('shows a change even if the server refuses the first reloads after it', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const loader = new ItemLoader(Model.from({ id: 7 }), 'goal/goalItem', { idName: 'iGoalId' })
  await expect.poll(() => loader.isReady).toBe(true)
  for (const [refusals, day] of [1, 3].entries()) {
    for (let n = 0; n <= refusals; n++) site.next('goal/goalItem', 'refuse')
    await loader.send('goal/goalSaveDate', { iGoalId: 7, date: `2031-3-${day}` })
    await loader.reloadIfOutdated()
    await loader.reloadIfOutdated()
    expect(loader.item).toMatchObject({ year: 2031, day })
  }
  expect(alert).toHaveBeenCalledTimes(2)
})
