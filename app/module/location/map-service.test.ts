import { expect, it, onTestFinished, vi } from 'vitest'
import { useSite } from '../../../site/testing.ts'
import { findPlaces } from './map-service'

const api = 'maps/api/place/nearbysearch/json'

it('waits until the mark of the next page works, and takes no refusal for an empty list', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const site = useSite()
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
