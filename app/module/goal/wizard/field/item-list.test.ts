import { createApp } from 'vue'
import { expect, it } from 'vitest'
import { makeEntry, roadMapLists } from '../road-map-lists'
import ItemList from './item-list.vue'

it('shows a new entry that was begun before the member left the step', () => {
  const place = document.createElement('div')
  createApp(ItemList, { list: roadMapLists[0], modelValue: [makeEntry('Courage')], box: 'Joy' }).mount(place)
  expect(place.querySelector('input')?.value).toBe('Joy')
})
