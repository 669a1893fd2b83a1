import { expect, it } from 'vitest'
import { createApp } from 'vue'
import Stars from './stars.vue'

it.each([
  ['a whole rating', { active: '4', total: '5' }, 4, 5],
  ['a star that has only begun', { active: 3.5 }, 4, 5],
  ['no rating out of ten', { active: '', total: 10 }, 0, 10],
])('shows %s', (_what, props, active, total) => {
  const place = document.createElement('div')
  createApp(Stars, props).mount(place)
  expect([place.querySelectorAll('.active').length, place.querySelectorAll('ion-icon').length]).toEqual([active, total])
})
