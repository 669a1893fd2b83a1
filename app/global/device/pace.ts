import { watch } from 'vue'
import { device } from './state'

/** After several failures. A task with a longer period keeps that. */
const LONGEST_PAUSE = 60_000

export const isInBackgroundOrOffline = (): boolean => device.isInBackground || !device.isOnline

/**
 * Repeats a task, such as a connection attempt. `runNow` starts it, and each run schedules the next one. After each failure
 * in a row the pause doubles. Nothing runs while the app is in the background or offline. As soon as that ends, the task
 * runs again.
 *
 *     new Pace(async pace => ((await connect()) ? pace.pause() : pace.scheduleRetry())).runNow()
 */
export class Pace {
  /** The pause after the next failure. It only changes when a run starts, so two failures in one run count as one. */
  private retryPause: number
  private timer?: ReturnType<typeof setTimeout>
  /** The next run is scheduled, or the last one hasn't ended yet. */
  private isActive = false
  private isOver = false
  private readonly stopWatching: () => void

  constructor(
    private readonly run: (pace: Pace) => unknown,
    private readonly period = 5000,
  ) {
    this.retryPause = period
    // Runs the task as soon as the app is active again, because a request from before may never get a response.
    const resume = (isAway: boolean) => {
      if (!isAway && this.isActive) this.runNow()
    }
    this.stopWatching = watch(isInBackgroundOrOffline, resume, { flush: 'sync' })
  }

  /** Schedules the next run after a success. */
  scheduleNext(): void {
    this.scheduleRun(this.period)
  }

  /** Schedules the next run after a failure. */
  scheduleRetry(): void {
    const longest = Math.max(this.period, LONGEST_PAUSE)
    this.scheduleRun(this.retryPause, Math.min(this.retryPause * 2, longest))
  }

  /** The next failure counts as the first one, with the shortest pause. */
  resetFailures(): void {
    this.retryPause = this.period
  }

  runNow(): void {
    this.scheduleRun(0)
  }

  /** Cancels the next run, until `scheduleNext`, `scheduleRetry` or `runNow` schedules one. */
  pause(): void {
    clearTimeout(this.timer)
    this.isActive = false
  }

  /** Ends the repetition for good. */
  stop(): void {
    this.isOver = true
    this.pause()
    this.stopWatching()
  }

  /** `nextRetryPause` is the pause if the scheduled run fails. By default, that counts as the first failure. */
  private scheduleRun(delay: number, nextRetryPause = this.period): void {
    this.pause()
    if (this.isOver) return
    this.isActive = true
    const start = () => {
      // The constructor's watcher starts the run later.
      if (isInBackgroundOrOffline()) return
      this.retryPause = nextRetryPause
      this.run(this)
    }
    if (delay) this.timer = setTimeout(start, delay)
    else start()
  }
}
