import { expect, it, vi } from 'vitest'
import { createApp, h, nextTick } from 'vue'
import { useDialogs } from '../../../../site/testing'
import { ListController } from '@/global/base/ListController'
import { Model } from '@/global/base/Model'
import ListView from './list-view.vue'

it('offers another try beside a row that was added after a refusal, and no grey shapes', async () => {
  useDialogs()
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe() {}
      unobserve() {}
      disconnect() {}
    },
  )
  const list = new ListController({ itemModel: Model, load: async () => ({ error_code: 1 }) })
  const place = document.createElement('div')
  createApp(() => h(ListView<Model>, { list }, { row: ({ item }: { item: Model }) => item.getTitle() })).mount(place)
  expect(place.querySelector('.coming')).toBeTruthy()
  await list.loadMore()
  list.addNew([{ id: 1, sTitle: 'Mine' }])
  await nextTick()
  expect(place.querySelector('.coming')).toBeNull()
  expect(place.textContent).toBe('MineTry again')
})
