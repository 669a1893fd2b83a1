import { expect, it, vi } from 'vitest'
import { $site } from './site'

it.each([
  [{}, ''],
  [{ iPage: 2, sSearch: 'a b&c' }, 'iPage=2&sSearch=a%20b%26c'],
  [{ a: { b: 1 }, ids: [4, 7] }, 'a[b]=1&ids[0]=4&ids[1]=7'],
  [{ aQuery: { aTags: ['ü'], bAll: true } }, 'aQuery[aTags][0]=%C3%BC&aQuery[bAll]=true'],
  [{ iPage: 1, aNone: {}, sView: null, sMissing: undefined, bAll: false }, 'iPage=1&&sView=null&bAll=false'],
])('%j is asked for as "%s"', (params, query) => {
  expect($site.buildQueryString(params)).toBe(query)
  expect($site.getApiUrl(() => 'core/allows', params)).toBe(`${$site.apiUrl}core/allows&${query}`)
})

it('ends an address with the path when nothing is passed', () => {
  expect($site.getApiUrl('core/allows')).toBe(
    `${$site.siteUrl}?m=lite&name=api2&delay=0&module=vtmobile&request=core/allows`,
  )
})

it.each([
  [undefined, 'auto', 'ws://127.0.0.1', false],
  ['https://aimwell.example', '', 'wss://127.0.0.1', true],
  ['http://aimwell.example', '', 'wss://127.0.0.1', true],
  ['http://localhost.aimwell.example', '', 'wss://127.0.0.1', true],
])('at %s it runs the chat "%s", over %s, and has a video: %s', async (host, chat, address, hasVideo) => {
  if (host) vi.stubEnv('VITE_SITE_HOST', host)
  vi.resetModules()
  const { $site } = await import('./site')
  vi.unstubAllEnvs()
  expect([$site.chat, $site.vtchatWSUrl]).toEqual([chat, address])
  expect($site.plannerVideo.startsWith(`${host}/public/video/`)).toBe(hasVideo)
})
