import { createApp } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { mockSite } from '../../../../site/testing'
import { itemOutdated } from '@/global/base/item/item-events'
import { trackChange } from '@/global/request/changes'
import { Source } from '../source'
import FeedSettings from './feed-settings.vue'

it('hides a removed row until "Save", even if the list reloads before that', async () => {
  const site = mockSite()
  const list = 'feed/get_unhide_from_list'
  const rows = [2, 3].map(id => ({ id, type: 'user', title: `Member ${id}` }))
  for (let i = 0; i < 3; i++) site.next(list, { reply: i === 1 ? [] : rows })
  /** Reports at once that the end of the list is in sight, so that it loads. */
  class Observer {
    constructor(private readonly tell: (entries: object[]) => void) {}
    observe = () => setTimeout(() => this.tell([{ isIntersecting: true }]))
    unobserve() {}
    disconnect() {}
  }
  vi.stubGlobal('IntersectionObserver', Observer)
  const place = document.createElement('div')
  const close = vi.fn()
  const app = createApp(FeedSettings, { close })
  app.mount(place)
  onTestFinished(() => app.unmount())
  const getButtons = (selector: string) => [...place.querySelectorAll<HTMLElement>(selector)]
  await expect.poll(() => getButtons('li button')).toHaveLength(2)
  await expect.poll(() => site.asked(list)).toHaveLength(2)
  getButtons('li button')[0]!.click()
  await trackChange(Promise.resolve())
  itemOutdated.emit(Source.from(rows[1]!))
  await expect.poll(() => site.asked(list)).toHaveLength(3)
  await new Promise(done => setTimeout(done, 20))
  expect(getButtons('li button')).toHaveLength(1)
  getButtons('.text-button').at(-1)!.click()
  await expect.poll(() => close.mock.calls).toEqual([[true]])
  expect(site.asked('feed/update_unhide_from')).toEqual([{ aItems: [{ iItemId: 2, sItemType: 'user' }] }])
})
