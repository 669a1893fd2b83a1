import { expect, it } from 'vitest'
import { mockSite } from '../../../../site/testing'
import { visits } from '@/global/visit/while-open'
import { markAllOutdated } from '@/global/request/changes'
import { Plans } from './plans'

it('keeps the order of the previous tab in a category, with later plans at the end', async () => {
  const site = mockSite()
  const plans = [
    { id: 1, title: 'b', iAdoptCount: 5, aCategoryId: { individual: ['3'] } },
    { id: 2, title: 'C', iAdoptCount: '40', aCategoryId: { individual: [3, 4] } },
    { id: 3, title: 'a', aCategoryId: false },
    { id: 4, title: 'D', iAdoptCount: 7, aCategoryId: { individual: [3] } },
  ]
  const vm = new Plans()
  const load = async (...rows: object[]) => {
    site.next('goal/goalTemplate', { reply: rows })
    await vm.list.loadMore()
  }
  const read = () => vm.list.items.filter(vm.isShown).map(({ title }) => title)

  await load(...plans.slice(0, 3))
  expect(read()).toEqual(['a', 'b', 'C'])
  vm.showTab('popular')
  expect(read()).toEqual(['C', 'b', 'a'])
  vm.showTab(3)
  await load(plans[3]!)
  expect(read()).toEqual(['C', 'b', 'D'])
  vm.showTab('all')
  expect(read()).toEqual(['a', 'b', 'C', 'D'])

  // The member comes back after a change. A reload would bring the plans of the stand-in.
  markAllOutdated()
  visits.value = [1, 0]
  visits.value = [0]
  await vm.list.reloadIfOutdated()
  expect(read()).toEqual(['a', 'b', 'C', 'D'])
})
