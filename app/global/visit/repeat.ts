import { Pace } from '@/global/device/pace'
import { whileOpen } from './while-open'

/**
 * Calls `run` every `period` milliseconds, for as long as the current screen or session is open. If `run` returns false
 * or throws, it's called again later, and later still after each further failure. The member should see no error, so its
 * requests have the kind `poll`.
 *
 *     repeatWhileOpen(3000, async () => !!(await this.send('event/count', { iEventId }, { kind: 'poll', whenDone })))
 */
export const repeatWhileOpen = (period: number, run: () => Promise<unknown>): void =>
  whileOpen(() => {
    const pace = new Pace(async () => {
      const hasFailed = await run().then(
        answer => answer === false,
        error => (console.error(error), true),
      )
      if (hasFailed) pace.scheduleRetry()
      else pace.scheduleNext()
    }, period)
    pace.scheduleNext()
    return () => pace.stop()
  })
