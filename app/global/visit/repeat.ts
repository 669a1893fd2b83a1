import { Pace } from '@/global/device/pace'
import { whileOpen } from './while-open'

/**
 * Runs it every so many milliseconds, for as long as the screen or session that this is called in is open. It answers
 * false if it has failed, which nobody is told: what it sends is a `poll`.
 *
 *     repeat(3000, () => this.send('event/count', { iEventId }, { kind: 'poll', whenDone: this.showCount }))
 */
export const repeat = (period: number, run: () => Promise<unknown>): void =>
  whileOpen(() => {
    const pace = new Pace(async () => {
      const hasFailed = await run().then(
        answer => answer === false,
        error => (console.error(error), true),
      )
      if (hasFailed) pace.retry()
      else pace.again()
    }, period)
    pace.again()
    return () => pace.stop()
  })
