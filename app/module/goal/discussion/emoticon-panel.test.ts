import { createApp, nextTick } from 'vue'
import { expect, it } from 'vitest'
import { mockSite } from '../../../../site/testing'
import EmoticonPanel from './emoticon-panel.vue'
import { Emoticons } from './emoticons'

it('shows the first emoticons of another category, also if the last one was scrolled', async () => {
  Element.prototype.scrollTo = () => {}
  mockSite()
  const by = new Emoticons()
  await expect.poll(() => by.isReady).toBe(true)
  const host = document.createElement('div')
  createApp(EmoticonPanel, { by }).mount(host)
  host.querySelector('.grid')!.scrollTop = 200
  by.chooseCategory(1)
  await nextTick()
  expect(host.querySelector('.grid')!.scrollTop).toBe(0)
})
