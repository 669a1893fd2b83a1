import { expect, it, onTestFinished, vi } from 'vitest'
import { NotSent } from '@/global/request/reply'
import { trackPick, waitForPicks } from './picks'

it('waits only once for a gallery that never answers, and no longer than a minute', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  void trackPick(new Promise(() => {}))
  const ended = waitForPicks().catch(error => error)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await ended).toBeInstanceOf(NotSent)
  await waitForPicks()
})
