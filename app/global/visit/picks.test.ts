import { expect, it, onTestFinished, vi } from 'vitest'
import { NotSent } from '@/global/request/reply'
import { trackPickedPhoto, waitForPickedPhotos } from './picks'

it('waits only once for a gallery that never answers, and no longer than a minute', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  void trackPickedPhoto(new Promise(() => {}))
  const ended = waitForPickedPhotos().catch(error => error)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await ended).toBeInstanceOf(NotSent)
  await waitForPickedPhotos()
})
