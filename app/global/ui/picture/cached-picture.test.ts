import { expect, it } from 'vitest'
import { createApp, h } from 'vue'
import { $site } from '@/settings/site'
import EmoticonGrid from '../field/emoticon-grid.vue'
import CachedPicture from './cached-picture.vue'

it.each([
  ['http://pages.example/a.png', 'https://pages.example/a.png'],
  ['/a.png', $site.siteUrl + 'a.png'],
  ['blob:picked', 'blob:picked'],
])('loads %s from an address that phones allow', (image, asked) => {
  for (const picture of [h(CachedPicture, { src: image }), h(EmoticonGrid, { emoticons: [{ image, title: '' }] })]) {
    const place = document.createElement('div')
    createApp(() => picture).mount(place)
    expect(place.querySelector('img')!.getAttribute('src')).toBe(asked)
  }
})
