import { Pace } from '@/global/device/pace'
import { whileOpen } from './while-open'

/**
 * Runs it every so many milliseconds, for as long as the screen or session that this is called in is open. After each
 * failure in a row, for which it answers false, the next try comes later. Nobody is told: what it sends is a `poll`.
 *
 *     repeat(3000, async () => !!(await this.send('event/count', { iEventId }, { kind: 'poll', whenDone })))
 */
export const repeat = (period: number, run: () => Promise<unknown>): void =>
  whileOpen(() => {
    const pace = new Pace(async () => {
      const hasFailed = await run().then(
        answer => answer === false,
        error => (console.error(error), true),
      )
      if (hasFailed) pace.retry()
      else pace.scheduleNext()
    }, period)
    pace.scheduleNext()
    return () => pace.stop()
  })
