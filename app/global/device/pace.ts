import { watch } from 'vue'
import { device } from './state'

const LONGEST_PAUSE = 60_000

export const isInactive = (): boolean => device.isInBackground || !device.isOnline

/**
 * When the app does something again that nobody has asked for: after each failure later than the last time. It rests
 * while the phone shows another app or has no network, and goes on at once when that's over.
 *
 *     const pace = new Pace(async () => ((await connect()) ? pace.pause() : pace.retry()))
 */
export class Pace {
  /** How many there were in a row. */
  private failures = 0
  private timer?: ReturnType<typeof setTimeout>
  /** It's waiting for its turn, or hasn't ended yet. */
  private isActive = false
  private isOver = false
  private readonly stopWatching: () => void

  constructor(
    private readonly run: () => unknown,
    private readonly period = 5000,
  ) {
    // What was asked before may never be answered.
    this.stopWatching = watch(isInactive, isInactive => void (!isInactive && this.isActive && this.runNow()), {
      flush: 'sync',
    })
  }

  /** After something that went well. */
  scheduleNext(): void {
    this.wait(this.period)
  }

  retry(): void {
    const pause = Math.min(this.period * 2 ** this.failures, LONGEST_PAUSE)
    this.wait(Math.max(pause, this.period), this.failures + 1)
  }

  /** The next failure counts as the first one. */
  resetFailures(): void {
    this.failures = 0
  }

  runNow(): void {
    this.wait(0)
  }

  /** There is nothing to do for now. */
  pause(): void {
    clearTimeout(this.timer)
    this.isActive = false
  }

  stop(): void {
    this.isOver = true
    this.pause()
    this.stopWatching()
  }

  private wait(pause: number, failures = 0): void {
    this.pause()
    if (this.isOver) return
    this.isActive = true
    const go = () => {
      if (isInactive()) return
      this.failures = failures
      this.run()
    }
    if (pause) this.timer = setTimeout(go, pause)
    else go()
  }
}
