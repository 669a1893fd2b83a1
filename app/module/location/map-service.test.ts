import { expect, it, onTestFinished, vi } from 'vitest'
import { mockSite } from '../../../site/testing.ts'
import { $site } from '@/settings/site'
import { findPlaces, getMapImageSrc } from './map-service'

const api = 'maps/api/place/nearbysearch/json'

it('waits until the token of the next page is accepted, and reports a refusal', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const site = mockSite()
  const early = { reply: { status: 'INVALID_REQUEST', results: [] } }
  site.next(api, early)
  site.next(api, early)
  const next = findPlaces('nearbysearch', { pagetoken: '20' })
  await vi.advanceTimersByTimeAsync(5000)
  expect((await next).results).toHaveLength(6)
  expect(site.asked(api)).toHaveLength(3)

  vi.spyOn(console, 'warn').mockReturnValueOnce()
  site.next(api, { reply: { status: 'REQUEST_DENIED', results: [] } })
  await expect(findPlaces('nearbysearch', {})).rejects.toThrow('Can not load data from server')
})

it('asks for the picture of a map with the key of the map service, which refuses to draw it otherwise', () => {
  vi.spyOn($site, 'googleApiKey', 'get').mockReturnValue('a+b')
  const { searchParams } = new URL(getMapImageSrc({ lat: 52.5, lng: 13.4 }, 15, 390, 137))
  expect(Object.fromEntries(searchParams)).toMatchObject({
    key: 'a+b',
    markers: 'color:red|52.5,13.4',
    size: '390x137',
  })
})
