import { expect, it } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { Articles } from './articles'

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
