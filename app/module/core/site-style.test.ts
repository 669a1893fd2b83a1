import { expect, it, vi } from 'vitest'
import { mockSite } from '../../../site/testing'
import { sessionBegins } from '@/global/session/session'
import { keepSiteStyleUpdated } from './site-style'

const shown = () => document.documentElement.lastElementChild!.textContent

it('applies the stored stylesheet at once, and then a newer one, but no error page', async () => {
  const site = mockSite()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const answer = fetch
  const files: string[] = []
  let css = '<h1>Not found</h1>'
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => {
    if (!url.endsWith('.css')) return answer(url, init)
    files.push(url)
    return Promise.resolve(new Response(css))
  })
  localStorage.setItem('css', 'old {}')
  localStorage.setItem('cssBuildNumber', '2')
  site.next('core/css_build_number', { reply: '../../3' })
  const started = keepSiteStyleUpdated()
  expect(shown()).toBe('old {}')
  await started
  expect(shown()).toBe('old {}')

  css = 'new {}'
  sessionBegins.emit()
  await expect.poll(shown).toBe('new {}')
  await keepSiteStyleUpdated()
  expect([shown(), localStorage.getItem('cssBuildNumber')]).toEqual(['new {}', '3'])
  const folder = `${location.origin}/public/vozezezo/css/`
  expect(files).toEqual([`${folder}android_..%2F..%2F3.css`, `${folder}android_3.css`])
})

it('loads the stylesheet again at the next start if the phone had no room to store it', async () => {
  const site = mockSite()
  const answer = fetch
  vi.stubGlobal('fetch', (url: string, init: RequestInit) =>
    url.endsWith('.css') ? Promise.resolve(new Response('new {}')) : answer(url, init),
  )
  localStorage.setItem('cssBuildNumber', '3')
  site.next('core/css_build_number', { reply: '4' })
  const { setItem } = Storage.prototype
  const fullStorage = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, value) {
    if (key === 'css') throw new DOMException('', 'QuotaExceededError')
    setItem.call(this, key, value)
  })
  await keepSiteStyleUpdated()
  fullStorage.mockRestore()
  expect([shown(), localStorage.getItem('cssBuildNumber')]).toEqual(['new {}', '3'])
})
