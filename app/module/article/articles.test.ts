import { expect, it } from 'vitest'
import { storage } from '@/global/device/storage'
import { $history, router } from '@/global/navigation/router'
import { $site } from '@/settings/site'
import { mockDialogs, mockSite } from '../../../site/testing'
import { Articles } from './articles'
import { BoardPostPage } from './board/board-post-page'
import { quotes } from './board/boards'

it('lists articles by tab, category and text', async () => {
  const site = mockSite()
  const vm = new Articles()
  const load = async () => {
    await expect.poll(() => vm.list.isLoading).toBe(false)
    return site.asked('goal/articleListFetch').at(-1)!
  }

  await vm.list.loadMore()
  expect(Object.entries(await load())).toEqual([
    ['featured', '1'],
    ['order', 'featured'],
    ['order_direction', 'ASC'],
    ['draft', '0'],
    ['search', '1'],
    ['limit', '10'],
    ['page', '1'],
    ['type', 'article'],
    ['sSearch', ''],
    ['iCategoryId', ''],
    ['sType', 'article_recommended'],
    ['checkPage', '1'],
  ])
  await vm.list.loadMore()
  expect((await load()).page).toBe('2')

  vm.draft.sSearch = 'orchard'
  vm.onSearch()
  expect(await load()).toMatchObject({ owner_id: 'creation_date', sSearch: 'orchard', sType: 'article_new', page: '1' })
  expect([vm.shown.tab, vm.list.items.length, vm.list.canLoadMore]).toEqual(['new', 1, false])

  await expect.poll(() => vm.categoryFilterChoices.length).toBeGreaterThan(1)
  vm.showTab('category', vm.categoryFilterChoices[1]!.value)
  const query = await load()
  expect(query).toMatchObject({ sSearch: 'orchard', iCategoryId: String(vm.categoryFilterChoices[1]!.value) })
  expect(Object.keys(query)).not.toContain('sType')

  // Typed in the panel, which was closed without searching for it.
  vm.draft.sSearch = 'apples'
  vm.showTab('new')
  expect(await load()).toMatchObject({ sSearch: 'orchard', sType: 'article_new' })

  vm.showTab('me')
  expect(await load()).toMatchObject({ sSearch: '', sType: 'article_recommended' })
})

it('shows no alert if the site refuses the categories', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  site.next('goal/getCategoryData', 'refuse')
  const vm = new Articles()
  await expect.poll(() => vm['categories'].hasLoadFailed).toBe(true)
  expect(alert).not.toHaveBeenCalled()
})

it('goes back home if the app was started with the address of a quote that turns out to be an article', async () => {
  const site = mockSite()
  const quotePath = '/app/goal/clipboard/34'
  for (const path of ['/' + $site.home, '/app/goal/clipboard/:id', '/app/goal/insight/:id'])
    router.addRoute({ path, component: {} })
  const usualHome = '/' + $site.home
  storage.set('token', 'any')
  $site.home = quotePath.slice(1)
  $history.reset()
  await router.push(quotePath)
  site.next('goal/clipboardItem', 'refuse')
  new BoardPostPage(quotes, '34')
  await expect.poll(() => router.currentRoute.value.path).toBe('/app/goal/insight/34')
  $history.back()
  await expect.poll(() => router.currentRoute.value.path).toBe(usualHome)
})
