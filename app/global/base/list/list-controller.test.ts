import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useDialogs } from '../../../../site/testing'
import { device } from '@/global/device/state'
import { changeDone, changeFailed, trackChange } from '@/global/request/changes'
import { $http2 } from '@/global/request/http2'
import { HttpError, Refusal } from '@/global/request/reply'
import { ItemController } from '../item/item-controller'
import { itemOutdated } from '../item/item-events'
import { ListController } from './list-controller'
import type { ListSettings } from './list-settings'
import { Model } from '../item/model'
import { byLastId, byPage, byRange, byToken, singlePage } from './paging'

const rows = (...ids: number[]) => ids.map(id => ({ id }))
const ids = (list: ListController) => list.items.map(item => item.getId())

/** A list whose site answers with these replies, one after another; an error among them is a failed request. */
function makeList(replies: unknown[], settings: Partial<ListSettings<Model>> = {}) {
  const asked: Record<string, unknown>[] = []
  vi.spyOn($http2, 'get').mockImplementation(async (_api, data) => {
    asked.push(data as Record<string, unknown>)
    const reply = replies.shift()
    if (reply instanceof Error) throw reply
    return reply
  })
  const { alert } = useDialogs()
  const list = new ListController({ apiService: 'a/list', itemModel: Model, ...settings })
  return { list, asked, alert }
}

afterEach(() => void vi.restoreAllMocks())

it('reads nothing of the last search again once another one has begun', async () => {
  const { list, asked } = makeList([rows(1, 2), rows(7), rows(1, 2)])
  await list.loadMore()
  await trackChange(Promise.resolve())
  const renewal = list['reading'].renew()
  list.onSearch({ sSearch: 'x' })
  await renewal
  await expect.poll(() => ids(list)).toContain(7)
  expect(ids(list)).toEqual([7])
  expect(asked.slice(1).every(({ sSearch }) => sSearch === 'x')).toBe(true)
})

it('shows rows without ids once, also when they were read again', async () => {
  const questions = () => [{ sTitle: 'Where?' }, { sTitle: 'When?' }]
  const { list } = makeList([questions(), questions()], { paging: singlePage })
  await list.loadMore()
  await trackChange(Promise.resolve())
  await list['reading'].renew()
  expect(list.items.map(item => item.getTitle())).toEqual(['Where?', 'When?'])
})

it('shows once what the site sends twice, also when it was read again', async () => {
  const { list } = makeList([rows(1, 2, 1), rows(3, 1, 2, 1, 3)], { paging: singlePage })
  await list.loadMore()
  await trackChange(Promise.resolve())
  await list['reading'].renew()
  expect(ids(list)).toEqual([3, 1, 2])
})

describe('the ways of paging', () => {
  it.each([
    {
      name: 'page number: only an empty page ends it',
      paging: byPage,
      replies: [rows(1, 2, 3), rows(4), []],
      asked: [{ iPage: 1 }, { iPage: 2 }, { iPage: 3 }],
    },
    {
      name: 'id range: by place in the list, not by size',
      paging: byRange,
      replies: [rows(50, 49), rows(48), []],
      asked: [
        { iMinId: 0, iMaxId: 0, sAction: 'more' },
        { iMinId: 50, iMaxId: 49, sAction: 'more' },
        { iMinId: 50, iMaxId: 48, sAction: 'more' },
      ],
    },
    {
      name: 'last id',
      paging: byLastId('iLast'),
      replies: [rows(1, 2), []],
      asked: [{ iLast: 0 }, { iLast: 2 }],
    },
    {
      name: 'token from the last page',
      paging: byToken('mark', reply => reply.next),
      getRows: (reply: any) => reply.rows,
      replies: [{ rows: rows(1), next: 'x' }, { rows: rows(2) }],
      asked: [{ mark: '' }, { mark: 'x' }],
    },
    { name: 'one load', paging: singlePage, replies: [rows(1, 2)], asked: [{}] },
  ])('$name', async ({ paging, replies, asked: expected, getRows }) => {
    const { list, asked } = makeList(replies, { paging, getRows })
    for (let i = 0; list.canLoadMore && i < 9; i++) await list.loadMore()
    expect(asked).toEqual(expected)
    expect(list.noItems).toBe(false)
  })
})

it('knows an empty list, and shows a row that comes twice once', async () => {
  const empty = makeList([[]])
  await empty.list.loadMore()
  expect(empty.list.noItems).toBe(true)

  const { list } = makeList([rows(1, 2), rows(2, 3)])
  await list.loadMore()
  await list.loadMore()
  expect(ids(list)).toEqual([1, 2, 3])
})

it('keeps its later pages where only their own replies tell how to ask for them', async () => {
  const paging = byToken('mark', reply => reply.next)
  const replies = [{ rows: rows(1, 2), next: 'x' }, { rows: rows(3) }, { rows: rows(1, 9), next: 'y' }]
  const { list } = makeList(replies, { paging, getRows: reply => reply.rows })
  await list.loadMore()
  await list.loadMore()
  list.setInSight(() => list.items.slice(0, 1))
  await trackChange(Promise.resolve())
  await list.renew()
  expect(ids(list)).toEqual([1, 9, 2, 3])
})

it('loses no row where the site has mixed them up since the last page', async () => {
  const { list } = makeList([rows(1, 2, 3, 4), rows(1, 5, 4, 6), rows(1, 7, 6)])
  for (let page = 1; page <= 3; page++) await list.loadMore()
  expect(ids(list).sort()).toEqual([1, 2, 3, 4, 5, 6, 7])
})

describe('a site whose rows come and go', () => {
  /** Like the site, it reads its rows when the question arrives, and lists a row no longer once that is answered. */
  function openSite(length = 50, paging = byPage, settings = {}) {
    const { list, asked } = makeList([], { paging, ...settings })
    const site = { rows: Array.from({ length }, (_, i) => i + 1), onWay: Promise.resolve() }
    vi.mocked($http2.get).mockImplementation(async (_api, data: any) => {
      asked.push(data)
      await site.onWay
      const start = data.iPage ? (data.iPage - 1) * 10 : site.rows.indexOf(data.iMaxId) + 1
      return rows(...site.rows.slice(start, start + 10))
    })
    const drop = (id: number) => void (site.rows = site.rows.filter(other => other !== id))
    const takeOff = async (id: number) => {
      await trackChange(Promise.resolve(drop(id)))
      list.remove(id)
    }
    const readAll = async () => {
      while (list.canLoadMore) await list.loadMore()
      return ids(list).sort((a, b) => Number(a) - Number(b))
    }
    return { list, site, asked, drop, takeOff, readAll }
  }

  it('skips no row after removals, also of more than a page', async () => {
    const { list, site, takeOff, readAll } = openSite()
    await list.loadMore()
    await list.loadMore()
    for (const id of [1, 2, 4, 5, 6, 7, 8, 9, 11, 12, 13, 20]) await takeOff(id)
    await list.loadMore()
    await list.renew()
    expect(await readAll()).toEqual(site.rows)
  })

  it('keeps a row that has moved to the next page', async () => {
    const { list, site, drop } = openSite(15)
    list.setInSight(() => list.items.slice(0, 5))
    await list.loadMore()
    site.rows.splice(12, 0, ...site.rows.splice(0, 1))
    drop(3)
    list.remove(3)
    while (list.canLoadMore) await list.loadMore()
    await list.reloadVisibleRows()
    expect(ids(list)).toEqual(site.rows)
  })

  it('begins anew where all rows were taken off', async () => {
    const { list, site, takeOff, readAll } = openSite()
    await list.loadMore()
    for (const id of ids(list)) await takeOff(Number(id))
    expect(await readAll()).toEqual(site.rows)
  })

  it.each([50, 11])('loses none of %i when one is taken off while the next page is on its way', async length => {
    const { list, site, takeOff, readAll } = openSite(length)
    await list.loadMore()
    let arrive = () => {}
    site.onWay = new Promise(done => (arrive = done))
    const load = list.loadMore()
    await takeOff(3)
    arrive()
    await load
    await list.renew()
    expect(await readAll()).toEqual(site.rows)
  })

  it('loses none when a page that was read before one is taken off comes while the list is read again', async () => {
    const { list, site, takeOff, readAll } = openSite()
    await list.loadMore()
    let answer = (_rows: object[]) => {}
    vi.mocked($http2.get).mockReturnValueOnce(new Promise(done => (answer = done)))
    const load = list.loadMore()
    await takeOff(3)
    site.onWay = new Promise(done => setTimeout(done, 20))
    const renewal = list.renew()
    await new Promise(done => setTimeout(done))
    answer(rows(...Array.from({ length: 10 }, (_, i) => 11 + i)))
    await Promise.all([load, renewal])
    expect(await readAll()).toEqual(site.rows)
  })

  it('loses none when a second is taken off while known rows are asked for again', async () => {
    const { list, site, drop, readAll } = openSite()
    await list.loadMore()
    let answer = () => {}
    void trackChange(new Promise<void>(done => (answer = done)))
    await list.loadMore()
    drop(1)
    answer()
    list.remove(1)
    const load = list.loadMore()
    drop(2)
    list.remove(2)
    await load
    expect(await readAll()).toEqual(site.rows)
  })

  it('loses none when answered rows stay on the screen', async () => {
    const { list, drop, readAll } = openSite(50, byPage, { keepsDone: true })
    await list.loadMore()
    for (const id of [1, 2, 3, 4, 5]) {
      drop(id)
      changeDone.emit(list.items[id - 1]!)
    }
    expect(await readAll()).toHaveLength(50)
  })

  it('lets go of what is gone behind an answered row that the site still lists', async () => {
    const { list, drop, readAll } = openSite(2, byPage, { keepsDone: true })
    await readAll()
    list.setInSight(() => list.items)
    changeDone.emit(list.items[0]!)
    drop(2)
    await trackChange(Promise.resolve())
    await list.renew()
    expect(ids(list)).toEqual([1])
  })

  it('isn’t read again for an answered row that stays', async () => {
    const { list } = openSite(50, byPage, { keepsDone: true })
    await list.loadMore()
    const renew = vi.spyOn(list['reading'], 'renew')
    changeDone.emit(list.items[2]!)
    itemOutdated.emit(list.items[2]!)
    expect(renew).not.toHaveBeenCalled()
  })

  it('reads a page out of sight again once the member scrolls there', async () => {
    const { list, asked } = openSite()
    for (let page = 1; page <= 3; page++) await list.loadMore()
    const lookAt = (page: number) => list.setInSight(() => list.items.slice(page * 10 - 10, page * 10))
    const countAsked = async (run: () => Promise<void>) => {
      asked.length = 0
      await run()
      return asked.map(({ iPage }) => iPage)
    }
    lookAt(3)
    await trackChange(Promise.resolve())
    expect(await countAsked(() => list['reading'].renew())).toEqual([1, 3])
    lookAt(2)
    expect(await countAsked(list.reloadVisibleRows)).toEqual([2])
    expect(await countAsked(list.reloadVisibleRows)).toEqual([])
  })

  it.each([
    ['one in sight was answered, and stays', byPage, 23, [23]],
    ['one at the head of their page was, and the page has moved up', byPage, 21, [11, 12, 21]],
    ['those between two pages are gone', byPage, 23, [21, 22]],
    ['the site no longer knows those before them', byRange, 23, [20, 21]],
  ])('leaves the rows in sight alone once it has read them, also where %s', async (_what, paging, answered, gone) => {
    const { list, asked, drop } = openSite(50, paging, { keepsDone: true })
    for (let page = 1; page <= 4; page++) await list.loadMore()
    list.setInSight(() => list.items.slice(21, 25))
    gone.forEach(drop)
    changeDone.emit(list.items[answered - 1]!)
    await trackChange(Promise.resolve())
    await list.renew()
    await list.reloadVisibleRows()
    asked.length = 0
    await list.reloadVisibleRows()
    expect(asked).toEqual([])
  })

  it.each([
    [1, 18],
    [2, 20],
  ])('finds the last row of %i pages again, and rests, where others have added %i', async (pages, added) => {
    const { list, site, asked } = openSite()
    for (let page = 1; page <= pages; page++) await list.loadMore()
    site.rows.unshift(100)
    await trackChange(Promise.resolve())
    await list.renew()
    site.rows.unshift(...Array.from({ length: added }, (_, i) => 101 + i))
    list.setInSight(() => list.items.slice(-1))
    await list.reloadVisibleRows()
    asked.length = 0
    await list.reloadVisibleRows()
    expect(asked).toEqual([])
    expect(site.rows.join()).toContain(ids(list).join())
  })

  it('keeps the order of its pages where it starts over while they are read again', async () => {
    const { list, site } = openSite()
    await list.loadMore()
    await list.loadMore()
    list.setInSight(() => list.items)
    await Promise.all([list.refresh(), list['reading'].renewIfOld(true)])
    expect(ids(list)).toEqual(site.rows.slice(0, list.items.length))
  })

  it('stays where the member has scrolled to while it was pulled down, and waits for its first page only', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout'] })
    onTestFinished(() => void vi.useRealTimers())
    const { list, site } = openSite()
    for (let page = 1; page <= 3; page++) await list.loadMore()
    site.rows.unshift(100)
    const seen = list.items.slice(-4)
    let end = () => {}
    const upload = new Promise<void>(done => (end = done))
    onTestFinished(() => end())
    void trackChange(upload)
    list.setInSight(() => {
      site.onWay = upload
      return seen
    })
    const refresh = list.refresh()
    await vi.advanceTimersByTimeAsync(3000)
    await refresh
    expect(list.items).toEqual(expect.arrayContaining(seen))
    expect(ids(list)[0]).toBe(100)
    // The end is in sight: its grey row stays.
    expect(list.isLoading).toBe(true)
  })

  it('shows what was done on a page that got lost while others came', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout'] })
    onTestFinished(() => void vi.useRealTimers())
    const { list, drop } = openSite()
    await list.loadMore()
    await list.loadMore()
    list.setInSight(() => list.items)
    drop(15)
    const answer = vi.mocked($http2.get).getMockImplementation()!
    let isBad = true
    vi.mocked($http2.get).mockImplementation(async (api, data: any) => {
      if (isBad && data.iPage === 2) throw new HttpError(0)
      return answer(api, data)
    })
    await trackChange(Promise.resolve())
    await list.renew()
    isBad = false
    await vi.advanceTimersByTimeAsync(5000)
    expect(ids(list)).not.toContain(15)
  })

  it.each([
    ['numbers', byPage],
    ['ids', byRange],
  ])('shows what the site lists, whatever others add and delete, where pages have %s', async (_what, paging) => {
    const { list, site, asked, drop } = openSite(80, paging)
    const lookAt = (top: number) => list.setInSight(() => list.items.slice(top, top + 4))
    const changes = [
      () => site.rows.unshift(100, 101),
      () => [100, 3, 10, 11, 12].forEach(drop),
      () => site.rows.unshift(...Array.from({ length: 24 }, (_, i) => 200 + i)),
      () => site.rows.unshift(...site.rows.splice(40, 1)),
    ]
    for (const change of changes) {
      while (list.items.length < 60) await list.loadMore()
      change()
      const seen = list.items.slice(50, 54)
      list.setInSight(() => seen)
      asked.length = 0
      await trackChange(Promise.resolve())
      await list.renew()
      const place = site.rows.indexOf(Number(seen[0]!.getId()))
      expect(ids(list).join()).toContain(site.rows.slice(place, place + 4).join())
      expect(asked.length).toBeLessThan(6)
      for (let top = 0; top < list.items.length; top += 4) {
        lookAt(top)
        await list.reloadVisibleRows()
      }
      expect(ids(list)).toEqual(site.rows.slice(0, list.items.length))
    }
  })

  it.each([byPage, byRange])(
    'has no gap that a flick would lead past, where others have added more than a page',
    async paging => {
      const { list, site } = openSite(50, paging)
      await list.loadMore()
      list.setInSight(() => list.items.slice(0, 4))
      vi.mocked($http2.get).mockReturnValueOnce(new Promise(done => setTimeout(done, 20, rows(11, 12))))
      const load = list.loadMore()
      site.rows.unshift(...Array.from({ length: 24 }, (_, i) => 100 + i))
      await trackChange(Promise.resolve())
      await list.renew()
      await load
      expect(ids(list)).toEqual(site.rows.slice(0, list.items.length))
    },
  )

  it('keeps what the member has just written although the site doesn’t list it yet', async () => {
    const { list, site } = openSite(50, byRange)
    await list.loadMore()
    list.addNew(rows(100))
    await trackChange(Promise.resolve())
    await list.renew()
    expect(ids(list)).toEqual([100, ...site.rows.slice(0, 10)])
  })

  it('leaves out what was removed again before the late answer tells that it was made', async () => {
    const { list, site } = openSite()
    site.rows.unshift(100)
    await list.loadMore()
    site.rows.shift()
    list.remove(100)
    await trackChange(Promise.resolve())
    await list.renew()
    list.addNew(rows(100))
    expect(ids(list)).toEqual(site.rows.slice(0, list.items.length))
  })

  it('asks the site about what was written here once it may have been deleted', async () => {
    const { list, site } = openSite()
    await list.loadMore()
    list.addNew(rows(100))
    await trackChange(Promise.resolve())
    changeFailed.emit(list.items[0]!)
    await list.renew()
    expect(ids(list)).toEqual(site.rows.slice(0, 10))
  })

  it('rests where a change of what was written before the first page has failed', async () => {
    const { list, asked } = openSite()
    list.addNew(rows(100))
    changeFailed.emit(list.items[0]!)
    await list.loadMore()
    list.setInSight(() => list.items)
    asked.length = 0
    await list.reloadVisibleRows()
    expect(asked).toEqual([])
  })

  it.each([
    ['lets go of the last row', 4, 4],
    ['keeps what is pushed on to a new page', 10, 0],
  ])('%s where another is added to a list that has ended', async (_what, length, gone) => {
    const { list, site, drop, readAll } = openSite(length)
    await readAll()
    list.setInSight(() => list.items)
    drop(gone)
    site.rows.unshift(100)
    await trackChange(Promise.resolve())
    await list['reading'].renew()
    await new Promise(done => setTimeout(done, 10))
    expect(ids(list)).toEqual(site.rows)
  })

  it.each([
    ['', byPage],
    [' and says that none follows', { ...byPage, isLast: (reply: unknown[]) => reply.length < 10 }],
  ])('finds what is added behind the last row, also where the last page was full%s', async (_what, paging) => {
    const { list, site, readAll } = openSite(50, paging)
    expect(await readAll()).toHaveLength(50)
    await trackChange(Promise.resolve(site.rows.push(51)))
    await list['reading'].renew()
    expect(await readAll()).toHaveLength(51)
  })

  it('goes on past known rows, and stops where the site knows no pages', async () => {
    const { list, site, readAll } = openSite()
    await list.loadMore()
    await list.loadMore()
    site.rows.unshift(...Array.from({ length: 10 }, (_, i) => 100 + i))
    await list.loadMore()
    expect(ids(list)).toHaveLength(30)
    expect(await readAll()).toHaveLength(50)

    const whole = makeList(Array.from({ length: 9 }, () => rows(1, 2)))
    while (whole.list.canLoadMore) await whole.list.loadMore()
    expect(whole.asked).toHaveLength(3)
    expect(whole.list.noItems).toBe(false)
  })

  it('asks for the page that failed, and keeps what was read', async () => {
    const { list, asked, readAll } = openSite()
    await list.loadMore()
    vi.mocked($http2.get).mockRejectedValueOnce(new Refusal())
    await list.loadMore()
    expect(list).toMatchObject({ canLoadMore: false, hasLoadFailed: true })
    await list.retry()
    expect(asked.at(-1)).toEqual({ iPage: 2 })
    expect(await readAll()).toHaveLength(50)
  })

  it('brings nothing back that was taken off while a refresh was on its way', async () => {
    const { list } = openSite()
    await list.loadMore()
    let arrive = () => {}
    const onWay = new Promise<void>(done => (arrive = done))
    vi.mocked($http2.get).mockImplementationOnce(() => onWay.then(() => rows(1, 2, 3, 4)))
    const refresh = list.refresh()
    list.remove(3)
    arrive()
    await refresh
    expect(ids(list)).toEqual([1, 2, 4])
  })

  it('undoes nothing that was changed while a refresh was on its way', async () => {
    const { list } = openSite()
    await list.loadMore()
    let arrive = (_rows: object[]) => {}
    vi.mocked($http2.get).mockReturnValueOnce(new Promise(done => (arrive = done)))
    const refresh = list.refresh()
    let answer = () => {}
    void trackChange(new Promise<void>(done => (answer = done)))
    arrive([{ id: 1, bIsLiked: false }])
    vi.mocked($http2.get).mockResolvedValueOnce([{ id: 1, bIsLiked: true }])
    await Promise.resolve()
    answer()
    await refresh
    expect(list.items[0]).toMatchObject({ bIsLiked: true })
  })

  it.each(['refresh', 'onSearch'] as const)('lets go of what is deleted after a %s took its row away', async reload => {
    const { list, drop, site, readAll } = openSite()
    await list.loadMore()
    const scope = effectScope()
    const row = scope.run(() => new ItemController(list.items[2]!))!
    let answer = (_reply: object) => {}
    vi.spyOn($http2, 'post').mockReturnValueOnce(new Promise(done => (answer = done)))
    const change = row.change({ api: 'a/delete', deletes: true, next: () => list.remove(3) })
    await list[reload]()
    scope.stop()
    await expect.poll(() => ids(list)).toContain(3)
    drop(3)
    answer({})
    await change
    expect(ids(list)).not.toContain(3)
    expect(await readAll()).toEqual(site.rows)
  })

  it('loses none when the answer comes after the last page', async () => {
    const { list, site, drop, readAll } = openSite()
    await list.loadMore()
    let answer = () => {}
    const change = trackChange(new Promise<void>(done => (answer = done)))
    drop(3)
    await readAll()
    expect(list.canLoadMore).toBe(false)
    answer()
    await change
    list.remove(3)
    await list.renew()
    expect(await readAll()).toEqual(site.rows)
  })
})

it('goes on from a row that is still there', async () => {
  const { list, asked } = makeList([rows(3, 2, 1), []], { paging: byLastId('iLast') })
  await list.loadMore()
  list.remove(1)
  await list.loadMore()
  expect(asked.at(-1)).toEqual({ iLast: 2 })

  // The site has lost the row that was named, and starts over.
  const other = makeList([rows(9, 8), rows(9), rows(7)], { paging: byLastId('iLast') })
  await other.list.loadMore()
  await other.list.loadMore()
  expect(other.asked.at(-1)).toEqual({ iLast: 9 })
})

it('stops after a refusal, and waits after a lost reply or one that is no list', async () => {
  const refused = makeList([new Refusal('No'), rows(1)])
  await refused.list.loadMore()
  await refused.list.loadMore()
  expect(refused.alert.mock.calls).toEqual([['No']])
  expect(refused.list).toMatchObject({ canLoadMore: false, noItems: false, hasLoadFailed: true })
  await refused.list.retry()
  await expect.poll(() => ids(refused.list)).toEqual([1])

  const { list, alert } = makeList([new HttpError(0), { odd: 1 }, rows(1)])
  for (const hasLoadFailed of [true, true, false]) {
    await list.loadMore()
    expect(list.hasLoadFailed).toBe(hasLoadFailed)
  }
  expect(alert).toHaveBeenCalledTimes(1)
  expect(ids(list)).toEqual([1])
})

it('asks again for a page that got lost while the phone slept', async () => {
  const { list } = makeList([])
  let lose = (_error: Error) => {}
  const lost = new Promise((_, reject) => (lose = reject))
  vi.mocked($http2.get).mockResolvedValue(rows(1)).mockReturnValueOnce(lost)
  const load = list.loadMore()
  for (device.isInBackground of [true, false]) await nextTick()
  lose(new HttpError(0))
  await load
  await expect.poll(() => ids(list)).toEqual([1])
})

it('drops what a search or the end of the screen has overtaken', async () => {
  const { list, asked } = makeList([])
  const answers: ((reply: unknown) => void)[] = []
  vi.mocked($http2.get).mockImplementation((_api, data) => {
    asked.push(data as Record<string, unknown>)
    return new Promise(answer => answers.push(answer))
  })
  const first = list.loadMore()
  list.onSearch({ sSearch: 'b' })
  answers[1]!(rows(2))
  answers[0]!(rows(1))
  await first
  await expect.poll(() => ids(list)).toEqual([2])
  expect(asked.at(-1)).toEqual({ sSearch: 'b', iPage: 1 })

  const scope = effectScope()
  const closing = scope.run(() => makeList([rows(1)]).list)!
  const load = closing.loadMore()
  scope.stop()
  await load
  expect(closing.items).toEqual([])
})

it('refreshes with newer rows on top, or with the whole list', async () => {
  const range = makeList([rows(5, 4), rows(7, 6), []], { paging: byRange })
  await range.list.loadMore()
  await range.list.refresh()
  expect(ids(range.list)).toEqual([7, 6, 5, 4])
  expect(range.asked[1]).toMatchObject({ sAction: 'new', iMinId: 5 })
  await range.list.loadMore()
  expect(range.asked[2]).toMatchObject({ sAction: 'more', iMinId: 7, iMaxId: 4 })

  const paged = makeList([rows(1, 2), new Refusal(), new HttpError(0), rows(3, 1)])
  await paged.list.loadMore()
  await paged.list.refresh()
  await paged.list.refresh()
  expect(paged.alert).toHaveBeenCalledTimes(2)
  expect(paged.list).toMatchObject({ canLoadMore: true, hasLoadFailed: false })
  expect(ids(paged.list)).toEqual([1, 2])
  await paged.list.refresh()
  expect(ids(paged.list)).toEqual([3, 1])

  const interrupted = makeList([rows(1), new HttpError(0)])
  const first = interrupted.list.loadMore()
  await interrupted.list.refresh()
  await first
  expect(interrupted.list).toMatchObject({ items: [], growth: 1 })
})

it('forgets of its rows what the site no longer sends', async () => {
  const { list } = makeList([[{ id: 1, bIsInvited: true }], rows(1)])
  await list.loadMore()
  // As the answer to a change does.
  list.items[0]!.merge({ bOnRequest: true })
  await list.refresh()
  expect(list.items).toEqual([Model.from({ id: 1 })])
})

it.each([
  ['false', false, []],
  ['null', null, []],
  ['an object with numbers for names', { 0: { id: 1 }, 2: { id: '3' } }, [1, '3']],
  ['a list with a row that is none', [null, { id: 1 }], [1]],
])('reads %s as a list', async (_name, reply, expected) => {
  const { list } = makeList([reply, []])
  await list.loadMore()
  expect(ids(list)).toEqual(expected)
  expect(list).toMatchObject({ hasLoadFailed: false, noItems: !expected.length })
})

it('takes rows from anywhere, older ones on top', async () => {
  const asked: object[] = []
  const pages = [rows(8, 9), rows(6, 7), []]
  const list = new ListController({
    itemModel: Model,
    goesUp: true,
    paging: byLastId('iMaxId'),
    load: async query => {
      asked.push(query)
      return pages.shift()
    },
  })
  await list.loadMore()
  list.addNew(rows(9, 10))
  await list.loadMore()
  expect(ids(list)).toEqual([6, 7, 8, 9, 10])
  await list.refresh()
  expect(asked).toEqual([{ iMaxId: 0 }, { iMaxId: 8 }, { iMaxId: 6 }])
})
