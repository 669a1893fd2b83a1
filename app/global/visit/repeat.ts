import { Pace } from '@/global/device/pace'
import { whileScreenOpen } from './while-open'

/**
 * Calls `run` every `period` milliseconds, for as long as the current screen or session is open. If `run` returns false
 * or throws, it's called again later, and later still after each further failure. The member should see no error, so its
 * requests have the kind `background`.
 *
 *     repeat(3000, async () => {
 *       return !!(await this.send('event/count', { iEventId }, { kind: 'background', onSuccess }))
 *     })
 */
export const repeat = (period: number, run: () => Promise<unknown>): void =>
  whileScreenOpen(() => {
    const pace = new Pace(async () => {
      try {
        const answer = await run()
        if (answer === false) pace.scheduleRetry()
        else pace.scheduleNext()
      } catch (error) {
        console.error(error)
        pace.scheduleRetry()
      }
    }, period)
    pace.scheduleNext()
    return () => pace.stop()
  })
