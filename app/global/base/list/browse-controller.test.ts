import { expect, it } from 'vitest'
import { BrowseController } from './browse-controller'
import { ListController } from './list-controller'
import type { Fields } from '../form/form-settings'
import { Model } from '../item/model'

it('searches with the values that the panel had when the search was started, also near a place', () => {
  const list = new ListController({ itemModel: Model, load: async () => [], query: { sType: 'all' } })
  const vm = new BrowseController({ title: '', list })
  Object.assign(vm.draft, { sSearch: 'cook', aLocation: { address: 'Porto', lat: 41, long: -8 } })
  vm.onSearch()
  vm.draft.sSearch = 'baker'
  expect(list.listData).toEqual({
    iPage: 1,
    sType: 'all',
    sSearch: 'cook',
    sLocationAddress: 'Porto',
    sLat: 41,
    sLong: -8,
  })
  expect(vm.isFiltered).toBe(true)
  vm.draft.aLocation = undefined
  vm.onSearch()
  expect(list.listData).toEqual({ iPage: 1, sType: 'all', sSearch: 'baker' })
  Object.assign(vm.draft, { sSearch: '', sType: '' })
  vm.onSearch()
  expect(vm.isFiltered).toBe(false)
  vm.draft.sType = '0'
  vm.onSearch()
  expect(vm.isFiltered).toBe(true)
})

it('selects the options with which the fields begin, unless the member has chosen others, and counts that as no search', () => {
  const list = new ListController({ itemModel: Model, load: async () => [] })
  const fields: Fields = (_query, { currencies }) => [
    { name: 'sCurrency', label: 'Currency', options: currencies, initial: currencies[0][0] },
    { name: 'sLevel', label: 'Job Level', options: [['all', 'All']], initial: 'all' },
  ]
  const vm = new BrowseController({ title: '', list, search: { fields } })
  vm.draft.sLevel = 'junior'
  vm.selectInitialOptions({ currencies: [['EUR', 'Euro']] })
  expect(vm.draft).toEqual({ sCurrency: 'EUR', sLevel: 'junior' })
  vm.draft.sLevel = 'all'
  vm.onSearch()
  expect(vm.isFiltered).toBe(false)
})

it('lists all items again when the member empties the text box, and leaves the panel open for another text', async () => {
  const list = new ListController({ itemModel: Model, load: async () => [] })
  const vm = new BrowseController({ title: '', list, search: { placeholder: 'Search friends' } })
  vm.draft.sSearch = 'ana'
  vm.onSearch()
  vm.toggleSearchPanel()
  vm.draft.sSearch = ''
  await expect.poll(() => list.listData?.sSearch).toBe('')
  expect([vm.isFiltered, vm.isSearchOpen]).toEqual([false, true])
})
