import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import * as state from '@/global/device/state'
import SearchPanel from './search-panel.vue'

it('closes the keyboard at a tap on its key "Search", as it covers what is found', () => {
  const closeKeyboard = vi.spyOn(state, 'closeKeyboard')
  const host = document.createElement('div')
  createApp(SearchPanel, { modelValue: {}, search: { placeholder: 'Search friends' } }).mount(host)
  host.querySelector('form')!.dispatchEvent(new Event('submit'))
  expect(closeKeyboard).toHaveBeenCalledOnce()
})
