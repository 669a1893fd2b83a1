import { expect, it, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import { mockDialogs } from '../../../../site/testing'
import { ListController } from '@/global/base/list/list-controller'
import { Model } from '@/global/base/item/model'
import ListView from './list-view.vue'

let reportEnd = (_entries: object[]) => {}
class Observer {
  constructor(callback: typeof reportEnd) {
    reportEnd = callback
  }
  observe() {}
  unobserve() {}
  disconnect() {}
}

function draw(list: ListController, row: (props: { item: Model }) => unknown) {
  vi.stubGlobal('IntersectionObserver', Observer)
  const place = document.createElement('div')
  createApp(() => h(ListView<Model>, { list }, { row })).mount(place)
  return place
}

it('offers another try beside a row that was added after a refusal, and no grey shapes', async () => {
  mockDialogs()
  const list = new ListController({ itemModel: Model, load: async () => ({ error_code: 1 }) })
  const place = draw(list, ({ item }) => item.getTitle())
  expect(place.querySelector('.coming')).toBeTruthy()
  await list.loadMore()
  list.addNew([{ id: 1, sTitle: 'Mine' }])
  await nextTick()
  expect(place.querySelector('.coming')).toBeNull()
  expect(place.textContent).toBe('MineTry again')
})

it('shows the new data after a refresh, also where a row keeps the first item that it was given', async () => {
  const titles = ['Open', 'Closed']
  const list = new ListController({ itemModel: Model, load: async () => [{ id: 1, sTitle: titles.shift() }] })
  const Row = {
    props: ['item'],
    setup:
      ({ item }: { item: Model }) =>
      () =>
        item.getTitle(),
  }
  const place = draw(list, ({ item }) => h(Row, { item }))
  await list.loadMore()
  await nextTick()
  expect(place.querySelector('li')!.textContent).toBe('Open')
  await list.refresh()
  await nextTick()
  expect(place.querySelector('li')!.textContent).toBe('Closed')
})

it('shows rows that are added while a conversation is being rendered for the first time', async () => {
  vi.stubGlobal('IntersectionObserver', Observer)
  vi.stubGlobal('ResizeObserver', Observer)
  const list = new ListController({ itemModel: Model, load: async () => [], goesUp: true })
  const Sender = { setup: () => (list.addNew([{ id: 1, sTitle: 'Hello' }]), () => '') }
  const isOpen = ref(false)
  const place = document.createElement('div')
  const row = ({ item }: { item: Model }) => item.getTitle()
  createApp(() => isOpen.value && [h(ListView<Model>, { list }, { row }), h(Sender)]).mount(place)
  isOpen.value = true
  await nextTick()
  expect(place.querySelector('li')!.textContent).toBe('Hello')
})

it('goes on showing the row that is being read when others are added above it', async () => {
  const rows = Array.from({ length: 60 }, (_, id) => ({ id: id + 1, sTitle: `${id + 1} ` }))
  const list = new ListController({ itemModel: Model, load: async () => rows })
  const place = draw(list, ({ item }) => item.getTitle())
  await list.loadMore()
  await nextTick()
  expect(place.querySelectorAll('li')).toHaveLength(50)
  list.addNew([{ id: 100, sTitle: 'New' }])
  await nextTick()
  expect(place.querySelector('li:last-child')!.textContent).toBe('50 ')
})

it('shows all rows of the next page at once, so that the screen does not jump', async () => {
  const pages = [50, 10].map((size, i) => Array.from({ length: size }, (_, id) => ({ id: 100 * i + id + 1 })))
  const list = new ListController({ itemModel: Model, load: async () => pages.shift() ?? [] })
  const place = draw(list, () => 'Row')
  await list.loadMore()
  await nextTick()
  reportEnd([{ isIntersecting: true }])
  await vi.waitFor(() => expect(list.items).toHaveLength(60))
  await nextTick()
  expect(place.querySelectorAll('li')).toHaveLength(60)
})
