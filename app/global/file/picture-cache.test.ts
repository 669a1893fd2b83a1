import { beforeEach, expect, test, vi } from 'vitest'
import { $site } from '@/settings/site'
import { cachePicture, findPictureAddress } from './picture-cache'

const stores = new Map<string, Map<string, Response>>()
const kept = () => [...stores.values()].flatMap(store => [...store.keys()])

beforeEach(() => {
  stores.clear()
  localStorage.clear()
  vi.stubGlobal('caches', {
    match: async (url: string) =>
      [...stores.values()]
        .find(store => store.has(url))
        ?.get(url)
        ?.clone(),
    delete: async (name: string) => stores.delete(name),
    open: async (name: string) => {
      const store = stores.get(name) ?? new Map<string, Response>()
      stores.set(name, store)
      return { put: async (url: string, reply: Response) => void store.set(url, reply) }
    },
  })
  vi.stubGlobal('fetch', async (url: string) => {
    if (url === 'lost') throw new TypeError()
    return new Response('0123456789', { headers: { 'Content-Type': url === 'page' ? 'text/html' : 'image/png' } })
  })
  URL.createObjectURL = () => 'blob:copy'
  URL.revokeObjectURL = () => {}
})

test('the oldest copies make room for new ones', async () => {
  $site.imgCacheSize = 40
  for (const url of ['1', '2', '3', '4', '5', '6']) {
    await cachePicture(url)
    await expect.poll(() => kept()).toContain(url)
  }
  expect(kept().sort()).toEqual(['3', '4', '5', '6'])
})

test('what can not be copied shows from its own address', async () => {
  expect(await cachePicture('lost')).toBe('lost')
  expect(await cachePicture('page')).toBe('page')
  expect(kept()).toEqual([])
  expect(findPictureAddress('blob:picked')).toBe('blob:picked')
  expect(findPictureAddress('')).toBe('')
})
