import { createApp, defineComponent, effectScope, h, KeepAlive, nextTick, ref } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { device } from '@/global/device/state'
import { trackChange } from '@/global/request/changes'
import { $http2 } from '@/global/request/http2'
import { BaseController } from '@/global/base/base-controller'
import { ListController } from '@/global/base/list/list-controller'
import { Model } from '@/global/base/item/model'
import { whileScreenOpen } from './while-open'

/** Draws two screens. Returns a function that opens the second one if `away`, while the first one is kept alive. */
function openScreens(setup: () => void, draw = () => h('p')) {
  const isAway = ref(false)
  const First = defineComponent(() => {
    setup()
    return draw
  })
  const app = createApp(() => h(KeepAlive, () => (isAway.value ? h('i') : h(First))))
  app.mount(document.createElement('div'))
  onTestFinished(() => app.unmount())
  return async (away: boolean) => {
    isAway.value = away
    await nextTick()
  }
}

it('runs what belongs to a screen only while that is open', async () => {
  const log: string[] = []
  const setAway = openScreens(() =>
    whileScreenOpen(() => {
      log.push('open')
      return () => log.push('left')
    }),
  )
  for (const away of [true, false, true]) await setAway(away)
  expect(log).toEqual(['open', 'left', 'open', 'left'])
})

it('starts a component that was created after the member had left only when they are back', async () => {
  const hasCome = ref(false)
  let vm!: BaseController
  const Late = defineComponent(() => {
    vm = new BaseController()
    return () => h('p')
  })
  const setAway = openScreens(
    () => {},
    () => h(hasCome.value ? Late : 'p'),
  )
  await setAway(true)
  hasCome.value = true
  await nextTick()
  expect(vm.closed).toBe(true)
  await setAway(false)
  expect(vm.closed).toBe(false)
})

it('keeps running what belongs to the session, although it was started by a screen that has closed', async () => {
  const session = effectScope(true)
  const stop = vi.fn()
  const setAway = openScreens(() => session.run(() => whileScreenOpen(() => stop)))
  await setAway(true)
  expect(stop).not.toHaveBeenCalled()
  session.stop()
  expect(stop).toHaveBeenCalledOnce()
})

it('keeps the rows of a list where they are, and loads those in sight again after a change', async () => {
  const asked: number[] = []
  vi.spyOn($http2, 'get').mockImplementation(async (_api, data: any) => {
    asked.push(data.iPage)
    return [1, 2].map(i => ({ id: data.iPage * 10 + i, sTitle: `read ${asked.length}` }))
  })
  let list!: ListController
  const setAway = openScreens(() => (list = new ListController({ apiService: 'a/list', itemModel: Model })))
  for (let i = 0; i < 4; i++) await list.loadMore()
  const rows = [...list.items]
  list.setVisibleRows(() => rows.slice(4, 6))
  await setAway(true)
  await setAway(false)
  expect(asked).toEqual([1, 2, 3, 4])

  await setAway(true)
  await trackChange(Promise.resolve())
  await setAway(false)
  expect(list.items).toEqual(rows)
  await expect.poll(() => list.items[4]!.sTitle).toBe('read 7')
  expect(asked.slice(4)).toEqual([1, 2, 3])
  expect(list.items.every((item, i) => item === rows[i])).toBe(true)

  // The site no longer has one of the rows on the first page.
  list.setVisibleRows(() => [])
  vi.mocked($http2.get).mockResolvedValue([{ id: 12 }])
  await setAway(true)
  await trackChange(Promise.resolve())
  await setAway(false)
  await expect.poll(() => list.items).toEqual([rows[1]])
  vi.restoreAllMocks()
})

it('requests the rows of a list again if the member has left and come back before they arrived', async () => {
  const answers: ((rows: object[]) => void)[] = []
  const load = () => new Promise<object[]>(done => answers.push(done))
  let list!: ListController
  const setAway = openScreens(() => (list = new ListController({ load, itemModel: Model })))
  void list.loadMore()
  await setAway(true)
  await setAway(false)
  await nextTick()
  for (const answer of answers) answer([{ id: 1 }])
  await expect.poll(() => list.items.length).toBe(1)
})

it('loads a screen again after the member has been in another app for more than a minute', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const load = vi.fn(async () => [])
  const setAway = openScreens(() => void new ListController({ load, itemModel: Model }).loadMore())
  const switchApps = async (seconds: number) => {
    for (device.isInBackground of [true, false]) {
      vi.advanceTimersByTime(seconds * 500)
      await nextTick()
    }
    await new Promise(done => setTimeout(done))
    return load.mock.calls.length
  }
  expect([await switchApps(10), await switchApps(60)]).toEqual([1, 2])
  // A screen that isn't open loads only when the member comes back to it.
  await setAway(true)
  expect(await switchApps(120)).toBe(2)
  await setAway(false)
  await expect.poll(() => load.mock.calls.length).toBe(3)
  // Also offline: the member learns from this attempt that the screen is old.
  device.isOnline = false
  expect(await switchApps(120)).toBe(4)
  device.isOnline = true
  vi.useRealTimers()
})
