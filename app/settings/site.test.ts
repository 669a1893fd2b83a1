import { expect, it, vi } from 'vitest'
import { mockSite } from '../../site/testing'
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

/** Loads the settings as they are in a build with these environment variables. */
async function build(settings: Record<string, string>) {
  for (const [name, value] of Object.entries(settings)) vi.stubEnv(name, value)
  vi.resetModules()
  const [{ $site }, { $coreSettings }] = await Promise.all([import('./site'), import('@/global/session/core-settings')])
  vi.unstubAllEnvs()
  return { $site, $coreSettings }
}

it.each([
  ['', '', 'ws://localhost', false],
  ['http://192.168.0.7:8100', '', 'ws://192.168.0.7', false],
  ['https://aimwell.example', 'talk.example', 'wss://talk.example', true],
  ['http://localhost.aimwell.example', 'talk.example', 'wss://talk.example', true],
  ['http://aimwell.example', '', '', true],
])('at "%s" with the chat server "%s" it talks to "%s", and has a video: %s', async (site, chat, address, hasVideo) => {
  const { $site } = await build({ VITE_SITE_HOST: site, VITE_CHAT_HOST: chat })
  expect($site.vtchatWSUrl).toBe(address)
  expect($site.plannerVideo.startsWith(`${site}/public/video/`)).toBe(hasVideo)
})

it.each([
  [undefined, 'talk.example', 'vtchat', 'vtchat'],
  [undefined, '', 'vtchat', ''],
  [undefined, '', 'cometchat', 'cometchat'],
  ['chat', 'talk.example', 'vtchat', 'chat'],
  ['vtchat', '', 'chat', ''],
  ['', 'talk.example', 'chat', ''],
])('built with the chat %j and the server "%s", at a site with "%s", it has "%s"', async (built, host, named, chat) => {
  const site = mockSite()
  site.settings.chat_module = named
  const settings = { VITE_SITE_HOST: 'https://aimwell.example', VITE_CHAT_HOST: host }
  const { $coreSettings } = await build(built === undefined ? settings : { ...settings, VITE_CHAT: built })
  expect(await $coreSettings.findChat()).toBe(chat)
  expect($coreSettings.get('chat_module')).toBe(chat)
})

it('asks for the chat again if the site could not be reached, and assumes that there is none if it refuses', async () => {
  localStorage.clear()
  const site = mockSite()
  const { $coreSettings } = await build({ VITE_CHAT_HOST: 'talk.example' })
  site.next('core/settings', 'lose')
  site.next('core/settings', 'refuse')
  const found = [await $coreSettings.findChat(), await $coreSettings.findChat(), await $coreSettings.findChat()]
  expect(found).toEqual([undefined, '', 'vtchat'])

  const next = await build({ VITE_CHAT_HOST: 'talk.example' })
  site.next('core/settings', 'lose')
  expect(await next.$coreSettings.findChat()).toBe('vtchat')
})
