import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { mockSite } from '../../../site/testing'
import * as state from '@/global/device/state'
import CheckIn from './check-in.vue'
import FindPlace from './find-place.vue'

it.each([CheckIn, FindPlace])(
  'closes the keyboard at a tap on its key "Search", as it covers the found places',
  window => {
    mockSite()
    const closeKeyboard = vi.spyOn(state, 'closeKeyboard').mockClear()
    const host = document.createElement('div')
    const app = createApp(window, { title: 'Location', close() {} })
    app.mount(host)
    host.querySelector('form')!.dispatchEvent(new Event('submit'))
    expect(closeKeyboard).toHaveBeenCalledOnce()
    app.unmount()
  },
)
