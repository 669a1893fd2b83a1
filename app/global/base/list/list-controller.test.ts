import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { mockDialogs } from '../../../../site/testing'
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

/** Creates a list that gets these responses, one after another. An error among them is a failed request. */
function makeList(replies: unknown[], settings: Partial<ListSettings<Model>> = {}) {
  const asked: Record<string, unknown>[] = []
  vi.spyOn($http2, 'get').mockImplementation(async (_api, data) => {
    asked.push(data as Record<string, unknown>)
    const reply = replies.shift()
    if (reply instanceof Error) throw reply
    return reply
  })
  const { alert } = mockDialogs()
  const list = new ListController({ apiService: 'a/list', itemModel: Model, ...settings })
  return { list, asked, alert }
}

afterEach(() => void vi.restoreAllMocks())

it('does not reload the rows of the last search once a new one has started', async () => {
  const { list, asked } = makeList([rows(1, 2), rows(7), rows(1, 2)])
  await list.loadMore()
  await trackChange(Promise.resolve())
  const renewal = list['autoReload'].reloadIfOutdated()
  list.onSearch({ sSearch: 'x' })
  await renewal
  await expect.poll(() => ids(list)).toContain(7)
  expect(ids(list)).toEqual([7])
  expect(asked.slice(1).every(({ sSearch }) => sSearch === 'x')).toBe(true)
})

it('shows rows without ids only once, also after a reload', async () => {
  const questions = () => [{ sTitle: 'Where?' }, { sTitle: 'When?' }]
  const { list } = makeList([questions(), questions()], { paging: singlePage })
  await list.loadMore()
  await trackChange(Promise.resolve())
  await list['autoReload'].reloadIfOutdated()
  expect(list.items.map(item => item.getTitle())).toEqual(['Where?', 'When?'])
})

it('shows a row only once that the server sends twice, also after a reload', async () => {
  const { list } = makeList([rows(1, 2, 1), rows(3, 1, 2, 1, 3)], { paging: singlePage })
  await list.loadMore()
  await trackChange(Promise.resolve())
  await list['autoReload'].reloadIfOutdated()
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

it('recognizes an empty list, and shows a row only once that is on two pages', async () => {
  const empty = makeList([[]])
  await empty.list.loadMore()
  expect(empty.list.noItems).toBe(true)

  const { list } = makeList([rows(1, 2), rows(2, 3)])
  await list.loadMore()
  await list.loadMore()
  expect(ids(list)).toEqual([1, 2, 3])
})

it('goes on after the first page by its new token once that page was reloaded', async () => {
  const paging = byToken('mark', reply => reply.next)
  const replies = [
    { rows: rows(1, 2), next: 'x' },
    { rows: rows(3) },
    { rows: rows(1, 9), next: 'y' },
    { rows: rows(2, 3) },
  ]
  const { list, asked } = makeList(replies, { paging, getRows: reply => reply.rows })
  await list.loadMore()
  await list.loadMore()
  list.setVisibleRows(() => list.items.slice(0, 1))
  await trackChange(Promise.resolve())
  await list.reloadIfOutdated()
  await list.loadMore()
  expect(asked.at(-1)).toEqual({ mark: 'y' })
  expect(ids(list)).toEqual([1, 9, 2, 3])
})

it('loses no rows if the server has changed their order since the last page', async () => {
  const { list } = makeList([rows(1, 2, 3, 4), rows(1, 5, 4, 6), rows(1, 7, 6)])
  for (let page = 1; page <= 3; page++) await list.loadMore()
  expect(ids(list).sort()).toEqual([1, 2, 3, 4, 5, 6, 7])
})

describe('a server on which rows are added and deleted', () => {
  /** Creates a list and its server, which holds the `rows`. All requests wait for `onWay` before they arrive there. */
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
    const removeRow = async (id: number) => {
      await trackChange(Promise.resolve(drop(id)))
      list.remove(id)
    }
    const readAll = async () => {
      while (list.canLoadMore) await list.loadMore()
      return ids(list).sort((a, b) => Number(a) - Number(b))
    }
    return { list, site, asked, drop, removeRow, readAll }
  }

  it('skips no rows after some were removed, even more than a page of them', async () => {
    const { list, site, removeRow, readAll } = openSite()
    await list.loadMore()
    await list.loadMore()
    for (const id of [1, 2, 4, 5, 6, 7, 8, 9, 11, 12, 13, 20]) await removeRow(id)
    await list.loadMore()
    await list.reloadIfOutdated()
    expect(await readAll()).toEqual(site.rows)
  })

  it('keeps a row that has moved to the next page', async () => {
    const { list, site, removeRow } = openSite(15)
    list.setVisibleRows(() => list.items.slice(0, 5))
    await list.loadMore()
    site.rows.splice(12, 0, ...site.rows.splice(0, 1))
    await removeRow(3)
    await list.reloadIfOutdated()
    while (list.canLoadMore) await list.loadMore()
    expect(ids(list)).toEqual(site.rows)
  })

  it('starts again with the first page if all rows were removed', async () => {
    const { list, site, removeRow, readAll } = openSite()
    await list.loadMore()
    for (const id of ids(list)) await removeRow(Number(id))
    expect(await readAll()).toEqual(site.rows)
  })

  it.each([
    [50, 1],
    [11, 1],
    [100, 7],
  ])('loses none of %i rows if one is removed while the page after page %i is loading', async (length, pages) => {
    const { list, site, removeRow, readAll } = openSite(length)
    for (let page = 1; page <= pages; page++) await list.loadMore()
    list.setVisibleRows(() => list.items.slice(-4))
    let arrive = () => {}
    site.onWay = new Promise(done => (arrive = done))
    const load = list.loadMore()
    await removeRow(3)
    arrive()
    await load
    await list.reloadIfOutdated()
    expect(await readAll()).toEqual(site.rows)
  })

  it('loses no rows if a page from before a removal arrives while the list is being reloaded', async () => {
    const { list, site, removeRow, readAll } = openSite()
    await list.loadMore()
    let answer = (_rows: object[]) => {}
    vi.mocked($http2.get).mockReturnValueOnce(new Promise(done => (answer = done)))
    const load = list.loadMore()
    await removeRow(3)
    site.onWay = new Promise(done => setTimeout(done, 20))
    const renewal = list.reloadIfOutdated()
    await new Promise(done => setTimeout(done))
    answer(rows(...Array.from({ length: 10 }, (_, i) => 11 + i)))
    await Promise.all([load, renewal])
    expect(await readAll()).toEqual(site.rows)
  })

  it('loses no rows if a second one is removed while known rows are being loaded again', async () => {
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

  it('loses no rows if some that the member has dealt with stay on the screen', async () => {
    const { list, drop, readAll } = openSite(50, byPage, { keepsDone: true })
    await list.loadMore()
    for (const id of [1, 2, 3, 4, 5]) {
      drop(id)
      changeDone.emit(list.items[id - 1]!)
    }
    expect(await readAll()).toHaveLength(50)
  })

  it('keeps a row in its place that the member has dealt with if a page contains it again', async () => {
    const { list, site } = openSite(50, byPage, { keepsDone: true })
    await list.loadMore()
    changeDone.emit(list.items[2]!)
    await list.loadMore()
    expect(ids(list)).toEqual(site.rows.slice(0, 20))
  })

  it('removes a deleted row below one that the member has dealt with, and that the server still lists', async () => {
    const { list, drop, readAll } = openSite(2, byPage, { keepsDone: true })
    await readAll()
    list.setVisibleRows(() => list.items)
    changeDone.emit(list.items[0]!)
    drop(2)
    await trackChange(Promise.resolve())
    await list.reloadIfOutdated()
    expect(ids(list)).toEqual([1])
  })

  it('isn’t reloaded after an action on a row that stays in the list', async () => {
    const { list } = openSite(50, byPage, { keepsDone: true })
    await list.loadMore()
    const renew = vi.spyOn(list['autoReload'], 'reloadIfOutdated')
    changeDone.emit(list.items[2]!)
    itemOutdated.emit(list.items[2]!)
    expect(renew).not.toHaveBeenCalled()
  })

  it('reloads the pages from the first one to the visible rows, and the others when the member scrolls down', async () => {
    const { list, site, asked } = openSite()
    for (let page = 1; page <= 4; page++) await list.loadMore()
    const reload = async (top: number) => {
      list.setVisibleRows(() => list.items.slice(top, top + 4))
      asked.length = 0
      await trackChange(Promise.resolve())
      await list.reloadIfOutdated()
      return asked.map(({ iPage }) => iPage)
    }
    expect(await reload(21)).toEqual([1, 2, 3])
    expect(await reload(0)).toEqual([1])
    await list.loadMore()
    expect(asked.at(-1)).toEqual({ iPage: 2 })
    expect(ids(list)).toEqual(site.rows.slice(0, 20))
  })

  it.each([
    ['the member has dealt with one of them', byPage, 23, [23]],
    ['the member has dealt with the first row of their page, and rows above it were deleted', byPage, 21, [11, 12, 21]],
    ['the first rows of their page were deleted', byPage, 23, [21, 22]],
    ['the rows right above them were deleted', byRange, 23, [20, 21]],
  ])('reloads the visible rows only once, even if %s', async (_what, paging, answered, gone) => {
    const { list, asked, drop } = openSite(50, paging, { keepsDone: true })
    for (let page = 1; page <= 4; page++) await list.loadMore()
    list.setVisibleRows(() => list.items.slice(21, 25))
    gone.forEach(drop)
    changeDone.emit(list.items[answered - 1]!)
    await trackChange(Promise.resolve())
    await list.reloadIfOutdated()
    await list.reloadIfOutdated()
    asked.length = 0
    await list.reloadIfOutdated()
    expect(asked).toEqual([])
  })

  it.each([
    [1, 18],
    [2, 20],
  ])('finds the last row of %i pages again after %i were added above, and then stops loading', async (pages, added) => {
    const { list, site, asked } = openSite()
    for (let page = 1; page <= pages; page++) await list.loadMore()
    site.rows.unshift(100)
    await trackChange(Promise.resolve())
    await list.reloadIfOutdated()
    site.rows.unshift(...Array.from({ length: added }, (_, i) => 101 + i))
    list.setVisibleRows(() => list.items.slice(-1))
    await list.reloadIfOutdated()
    asked.length = 0
    await list.reloadIfOutdated()
    expect(asked).toEqual([])
    expect(site.rows.join()).toContain(ids(list).join())
  })

  it('keeps the rows in view below many new ones, which then need a single request at the top', async () => {
    const { list, site, asked } = openSite()
    await list.loadMore()
    let isAtTop = false
    list.setVisibleRows(
      () => list.items.slice(0, 4),
      () => isAtTop,
    )
    site.rows.unshift(...Array.from({ length: 60 }, (_, i) => 100 + i))
    await trackChange(Promise.resolve())
    await list.reloadIfOutdated()
    expect(ids(list)).toEqual(site.rows.slice(60, 70))
    isAtTop = true
    asked.length = 0
    list.finishReload()
    await expect.poll(() => ids(list)).toEqual(site.rows.slice(0, 10))
    expect(asked).toHaveLength(1)
  })

  it('reloads only the first page and the one in view far down, and after a removal the last one', async () => {
    const { list, site, asked, removeRow } = openSite(100)
    for (let page = 1; page <= 7; page++) await list.loadMore()
    list.setVisibleRows(() => list.items.slice(-4))
    site.rows.unshift(101)
    asked.length = 0
    await removeRow(66)
    await list.reloadIfOutdated()
    await list.loadMore()
    expect(asked.map(({ iPage }) => iPage)).toEqual([1, 7, 7, 8])
    expect(ids(list)).toEqual(site.rows.slice(0, 80))
  })

  it('shows far down, too, what the member has edited, removed and added on another screen', async () => {
    const { list, site, drop, readAll } = openSite(73)
    await readAll()
    list.setVisibleRows(() => list.items.slice(-6))
    const answer = vi.mocked($http2.get).getMockImplementation()!
    const edited = { sTitle: 'New' }
    vi.mocked($http2.get).mockImplementation(async (...request) => {
      const page = (await answer(...request)) as object[]
      return page.map(row => ({ ...row, ...edited }))
    })
    drop(69)
    await trackChange(Promise.resolve(site.rows.push(74)))
    await list.reloadIfOutdated()
    expect(list.items.slice(-5)).toMatchObject([68, 70, 71, 72, 73].map(id => ({ id, ...edited })))
    expect(await readAll()).toEqual(site.rows)
  })

  it('keeps the order of its rows if it is refreshed while it is being reloaded', async () => {
    const { list, site } = openSite()
    await list.loadMore()
    await list.loadMore()
    list.setVisibleRows(() => list.items)
    await Promise.all([list.refresh(), list['autoReload'].reloadIfOld(true)])
    expect(ids(list)).toEqual(site.rows.slice(0, list.items.length))
  })

  it('keeps the position of a member who scrolls during a refresh, and waits only for the first page', async () => {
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
    list.setVisibleRows(() => {
      site.onWay = upload
      return seen
    })
    const refresh = list.refresh()
    await vi.advanceTimersByTimeAsync(3000)
    await refresh
    expect(list.items).toEqual(expect.arrayContaining(seen))
    expect(ids(list)[0]).toBe(100)
    // The end of the list is visible, so its placeholder must stay.
    expect(list.isLoading).toBe(true)
  })

  it('loads a page again that has failed during a reload while others came', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout'] })
    onTestFinished(() => void vi.useRealTimers())
    const { list, drop } = openSite()
    await list.loadMore()
    await list.loadMore()
    list.setVisibleRows(() => list.items)
    drop(15)
    const answer = vi.mocked($http2.get).getMockImplementation()!
    let isBad = true
    vi.mocked($http2.get).mockImplementation(async (api, data: any) => {
      if (isBad && data.iPage === 2) throw new HttpError(0)
      return answer(api, data)
    })
    await trackChange(Promise.resolve())
    await list.reloadIfOutdated()
    isBad = false
    await vi.advanceTimersByTimeAsync(5000)
    expect(ids(list)).not.toContain(15)
  })

  it('reloads the visible rows when the member comes back, if they had left before these came', async () => {
    const { list, drop } = openSite()
    await list.loadMore()
    await list.loadMore()
    drop(15)
    await trackChange(Promise.resolve())
    list.setVisibleRows(() => {
      list.closed = true
      return list.items
    })
    await list.reloadIfOutdated()
    list.setVisibleRows(() => list.items)
    list.closed = false
    await list.reloadIfOutdated()
    expect(ids(list)).not.toContain(15)
  })

  it.each([
    ['numbers', byPage],
    ['ids', byRange],
  ])('has the same rows as the server, whatever others add and delete, with paging by %s', async (_what, paging) => {
    const { list, site, asked, drop } = openSite(80, paging)
    const lookAt = (top: number) => list.setVisibleRows(() => list.items.slice(top, top + 4))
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
      list.setVisibleRows(() => seen)
      asked.length = 0
      await trackChange(Promise.resolve())
      await list.reloadIfOutdated()
      const place = site.rows.indexOf(Number(seen[0]!.getId()))
      expect(ids(list).join()).toContain(site.rows.slice(place, place + 4).join())
      expect(asked.length).toBeLessThan(6)
      for (let top = 0; top < list.items.length; top += 4) {
        lookAt(top)
        await list.reloadIfOutdated()
      }
      expect(ids(list)).toEqual(site.rows.slice(0, list.items.length))
    }
  })

  it.each([20, 60])(
    'keeps the visible rows from %i on and those above, even if one from below is now the last one on the first page',
    async top => {
      const { list, site } = openSite(80)
      while (list.items.length < top + 10) await list.loadMore()
      const visibleRows = list.items.slice(top, top + 4)
      list.setVisibleRows(() => visibleRows)
      site.rows.splice(9, 0, ...site.rows.splice(top + 8, 1))
      await trackChange(Promise.resolve())
      await list.reloadIfOutdated()
      expect(ids(list).join()).toContain(site.rows.slice(10, top + 5).join())
    },
  )

  it('shows a new row at the end of a long list, such as a reply, although others have deleted one of the first rows', async () => {
    const { list, site, drop, readAll } = openSite(62)
    await readAll()
    const visibleRows = list.items.slice(-4)
    list.setVisibleRows(() => visibleRows)
    drop(3)
    site.rows.push(100)
    await trackChange(Promise.resolve())
    await list.reloadIfOutdated()
    expect((await readAll()).at(-1)).toBe(100)
  })

  it.each([byPage, byRange])('has no gap if others have added more than a page of rows', async paging => {
    const { list, site } = openSite(50, paging)
    await list.loadMore()
    list.setVisibleRows(() => list.items.slice(0, 4))
    vi.mocked($http2.get).mockReturnValueOnce(new Promise(done => setTimeout(done, 20, rows(11, 12))))
    const load = list.loadMore()
    site.rows.unshift(...Array.from({ length: 24 }, (_, i) => 100 + i))
    await trackChange(Promise.resolve())
    await list.reloadIfOutdated()
    await load
    expect(ids(list)).toEqual(site.rows.slice(0, list.items.length))
  })

  it('has no row twice if one from far above is now the last one on the page in view', async () => {
    const { list, site, readAll } = openSite(80)
    await readAll()
    const visibleRows = list.items.slice(62, 66)
    list.setVisibleRows(() => visibleRows)
    site.rows.splice(69, 0, ...site.rows.splice(20, 1))
    await trackChange(Promise.resolve())
    await list.reloadIfOutdated()
    expect(ids(list)).toEqual(site.rows)
  })

  it('keeps a row that the member has just created, although the server doesn’t list it yet', async () => {
    const { list, site } = openSite(50, byRange)
    await list.loadMore()
    list.addNew(rows(100))
    await trackChange(Promise.resolve())
    await list.reloadIfOutdated()
    expect(ids(list)).toEqual([100, ...site.rows.slice(0, 10)])
  })

  it.each([byPage, byRange])('shows a new row in its place after others have added many above it', async paging => {
    const { list, site } = openSite(50, paging)
    await list.loadMore()
    site.rows.unshift(100)
    list.addNew(rows(100))
    site.rows.unshift(...Array.from({ length: 24 }, (_, i) => 200 + i))
    list.setVisibleRows(() => list.items.slice(0, 4))
    await trackChange(Promise.resolve())
    await list.reloadIfOutdated()
    while (list.canLoadMore) await list.loadMore()
    expect(ids(list)).toEqual(site.rows)
  })

  it('leaves out a new row that was removed before the late response to its creation', async () => {
    const { list, site } = openSite()
    site.rows.unshift(100)
    await list.loadMore()
    site.rows.shift()
    list.remove(100)
    await trackChange(Promise.resolve())
    await list.reloadIfOutdated()
    list.addNew(rows(100))
    expect(ids(list)).toEqual(site.rows.slice(0, list.items.length))
  })

  it('checks whether a row created here still exists after a change of it has failed on another screen', async () => {
    const { list, site } = openSite()
    await list.loadMore()
    list.addNew(rows(100))
    await trackChange(Promise.resolve())
    changeFailed.emit(Model.from({ id: 100 }))
    await list.reloadIfOutdated()
    expect(ids(list)).toEqual(site.rows.slice(0, 10))
  })

  it('loads nothing in vain after a change has failed of a row created before the first page came', async () => {
    const { list, asked } = openSite()
    list.addNew(rows(100))
    changeFailed.emit(list.items[0]!)
    await list.loadMore()
    list.setVisibleRows(() => list.items)
    asked.length = 0
    await list.reloadIfOutdated()
    expect(asked).toEqual([])
  })

  it.each([
    ['removes the deleted last row', 4, 4],
    ['keeps the row that is pushed to a new page', 10, 0],
  ])('%s when another one is added to a list that has loaded completely', async (_what, length, gone) => {
    const { list, site, drop, readAll } = openSite(length)
    await readAll()
    list.setVisibleRows(() => list.items)
    drop(gone)
    site.rows.unshift(100)
    await trackChange(Promise.resolve())
    await list['autoReload'].reloadIfOutdated()
    await new Promise(done => setTimeout(done, 10))
    expect(ids(list)).toEqual(site.rows)
  })

  it.each([
    ['', byPage],
    [' and said to be the last one', { ...byPage, isLast: (reply: unknown[]) => reply.length < 10 }],
  ])('finds a row that is added after the last one, even if the last page was full%s', async (_what, paging) => {
    const { list, site, readAll } = openSite(50, paging)
    expect(await readAll()).toHaveLength(50)
    await trackChange(Promise.resolve(site.rows.push(51)))
    await list['autoReload'].reloadIfOutdated()
    expect(await readAll()).toHaveLength(51)
  })

  it('goes on after a page of known rows, but stops if the server always sends the same page', async () => {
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

  it('requests a failed page again, and keeps the rows before it', async () => {
    const { list, asked, readAll } = openSite()
    await list.loadMore()
    vi.mocked($http2.get).mockRejectedValueOnce(new Refusal())
    await list.loadMore()
    expect(list).toMatchObject({ canLoadMore: false, hasLoadFailed: true })
    await list.retry()
    expect(asked.at(-1)).toEqual({ iPage: 2 })
    expect(await readAll()).toHaveLength(50)
  })

  it('does not bring back a row that was removed during a refresh', async () => {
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

  it('does not undo a change that was made during a refresh', async () => {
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

  it.each(['refresh', 'onSearch'] as const)(
    'removes a row whose deletion is confirmed only after a %s',
    async reload => {
      const { list, drop, site, readAll } = openSite()
      await list.loadMore()
      const scope = effectScope()
      const row = scope.run(() => new ItemController(list.items[2]!))!
      let answer = (_reply: object) => {}
      vi.spyOn($http2, 'post').mockReturnValueOnce(new Promise(done => (answer = done)))
      const change = row.changeItem({ api: 'a/delete', deletes: true, next: () => list.remove(3) })
      await list[reload]()
      scope.stop()
      await expect.poll(() => ids(list)).toContain(3)
      drop(3)
      answer({})
      await change
      expect(ids(list)).not.toContain(3)
      expect(await readAll()).toEqual(site.rows)
    },
  )

  it('loses no rows if a removal is confirmed only after the last page has loaded', async () => {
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
    await list.reloadIfOutdated()
    expect(await readAll()).toEqual(site.rows)
  })
})

it('requests the next page by the id of a row that still exists', async () => {
  const { list, asked } = makeList([rows(3, 2, 1), []], { paging: byLastId('iLast') })
  await list.loadMore()
  list.remove(1)
  await list.loadMore()
  expect(asked.at(-1)).toEqual({ iLast: 2 })

  // The server no longer has the row with that id, and sends its first page again.
  const other = makeList([rows(9, 8), rows(9), rows(7)], { paging: byLastId('iLast') })
  await other.list.loadMore()
  await other.list.loadMore()
  expect(other.asked.at(-1)).toEqual({ iLast: 9 })
})

it('stops after a refusal, and waits for the member after a lost or invalid response', async () => {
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

it('says each day that its rows can not be reloaded, if the member looks at them offline', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const { list } = makeList([rows(1), new HttpError(), new HttpError()])
  const { toast } = mockDialogs()
  await list.loadMore()
  onTestFinished(() => void (device.isOnline = true))
  device.isOnline = false
  for (let day = 1; day <= 2; day++) {
    await vi.advanceTimersByTimeAsync(24 * 3600_000)
    await list['autoReload'].reloadIfOld(false)
    expect(toast).toHaveBeenCalledTimes(day)
  }
})

it.each<[string, unknown, (list: ListController) => unknown]>([
  ['a search', rows(1), list => list.onSearch({ sSearch: 'x' })],
  ['a tap on “Try again”', new HttpError(), list => list.retry()],
])('shows what %s has found, although a reload from before that fails', async (_what, first, loadAgain) => {
  const { list } = makeList([first])
  await list.loadMore()
  const requests: { resolve: (page: object[]) => void; reject: (error: Error) => void }[] = []
  vi.spyOn($http2, 'get').mockImplementation(() => new Promise((resolve, reject) => requests.push({ resolve, reject })))
  const reload = list['autoReload'].reloadIfOld(true)
  await expect.poll(() => requests).toHaveLength(1)
  void loadAgain(list)
  requests[0]!.reject(new HttpError())
  await reload
  requests[1]!.resolve([])
  await expect.poll(() => list.noItems).toBe(true)
})

it('shows nothing about a reload on another screen', async () => {
  const { list, alert } = makeList([rows(1), new Refusal('This group was deleted.')])
  await list.loadMore()
  const reload = list['autoReload'].reloadIfOld(true)
  await Promise.resolve()
  list.closed = true
  await reload
  expect(alert).not.toHaveBeenCalled()
})

it.each([
  ['because the server refuses that', new Refusal('Please sign in first.'), 1, ['Please sign in first.']],
  ['for lack of a connection, if they are of another day', new HttpError(), 24, ['Can not load data from server']],
  ['but not after each lost response', new HttpError(), 0.1, []],
])('says once that the rows can not be reloaded %s', async (_why, error, hours, messages) => {
  const { list, alert } = makeList([rows(1), error, error, rows(2)])
  const { toast } = mockDialogs()
  await list.loadMore()
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + hours * 3600_000)
  for (let i = 0; i < 2; i++) await list['autoReload'].reloadIfOld(true)
  expect([...alert.mock.calls, ...toast.mock.calls].flat()).toEqual(messages)
  expect(ids(list)).toEqual([1])
})

it('requests a page again that was lost while the phone slept', async () => {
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

it('ignores a response that comes after a new search has started, or after the screen was closed', async () => {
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

it('adds newer rows at the top when it is refreshed, or reloads the whole list', async () => {
  const range = makeList([rows(5, 4), rows(7, 6), rows(7, 6, 5, 4), []], { paging: byRange })
  await range.list.loadMore()
  await range.list.refresh()
  expect(ids(range.list)).toEqual([7, 6, 5, 4])
  expect(range.asked[1]).toMatchObject({ sAction: 'new', iMinId: 5 })
  await range.list.reloadIfOutdated()
  await range.list.loadMore()
  expect(range.asked[3]).toMatchObject({ sAction: 'more', iMinId: 7, iMaxId: 4 })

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

it('removes the fields of a row that the server no longer sends', async () => {
  const { list } = makeList([[{ id: 1, bIsInvited: true }], rows(1)])
  await list.loadMore()
  // The response to a change is merged like this.
  list.items[0]!.merge({ bOnRequest: true })
  await list.refresh()
  expect(list.items).toEqual([Model.from({ id: 1 })])
})

it.each([
  ['false', false, []],
  ['null', null, []],
  ['an object with numbers for names', { 0: { id: 1 }, 2: { id: '3' } }, [1, '3']],
  ['a list with an invalid row', [null, { id: 1 }], [1]],
])('reads %s as a list', async (_name, reply, expected) => {
  const { list } = makeList([reply, []])
  await list.loadMore()
  expect(ids(list)).toEqual(expected)
  expect(list).toMatchObject({ hasLoadFailed: false, noItems: !expected.length })
})

it('loads rows with a function of its own, and older ones at the top', async () => {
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

it.each([10, 12])('loads all of %s new rows that others have added above the visible page', async added => {
  let siteIds = Array.from({ length: 15 }, (_, i) => 15 - i)
  const load = async ({ iPage }: Record<string, any>) => siteIds.slice((iPage - 1) * 5, iPage * 5).map(id => ({ id }))
  const list = new ListController({ itemModel: Model, load })
  for (let page = 1; page <= 3; page++) await list.loadMore()
  const visibleRow = list.items[10]!
  list.setVisibleRows(() => [visibleRow])
  siteIds = [...Array.from({ length: added }, (_, i) => 15 + added - i), ...siteIds]
  await list['autoReload'].reloadIfOld(true)
  expect(list.items).toContain(visibleRow)
  while (list.canLoadMore) await list.loadMore()
  expect(ids(list)).toEqual(siteIds)
})
