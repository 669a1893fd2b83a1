import { Capacitor } from '@capacitor/core'
import { createEvent } from '@/global/events'
import { type English, t } from '@/global/language/language'
import { Cancelled } from '@/global/request/reply'

/** What an upload or a download is given: `show` tells how far it is, and `signal` that the member has cancelled it. */
export interface Progress {
  show: (done: number, total: number) => void
  signal: AbortSignal
}

/** The text of the overlay that covers the screen during a transfer. Undefined takes the overlay away. */
export const transferText = createEvent<string | undefined>()

const running = new Set<AbortController>()

export const cancelTransfers = (): void => running.forEach(controller => controller.abort())

/** An iPhone tells only at the end how far an upload is. Until then no number stands there: at 0 it would look stuck. */
const describe = (text: English, percent: number) =>
  percent || Capacitor.getPlatform() !== 'ios' ? t(text, percent) : t(text, '').replace(/ ?%/, '')

/**
 * Keeps the screen on: when an iPhone locks itself, as it does after half a minute, it also ends what is on its way. The
 * phone forgets this whenever the app is in the background. Answers what ends it.
 */
function stayAwake(): () => void {
  let lock: Promise<WakeLockSentinel | undefined> | undefined
  const ask = () => (lock = navigator.wakeLock?.request('screen').catch(() => undefined))
  void ask()
  document.addEventListener('visibilitychange', ask)
  return () => {
    document.removeEventListener('visibilitychange', ask)
    void lock?.then(lock => lock?.release())
  }
}

/**
 * Runs a transfer, or waits for several, with the overlay over the screen. The text's `%s` becomes the percentage.
 */
export async function transfer<T>(text: English, start: (progress: Progress) => Promise<T>): Promise<T> {
  const controller = new AbortController()
  const { signal } = controller
  const show = (done: number, total: number) => {
    if (running.has(controller)) transferText.emit(describe(text, Math.floor((done * 100) / total)))
  }
  running.add(controller)
  show(0, 1)
  const relax = stayAwake()
  try {
    const cancelled = new Promise<never>((_, reject) => (signal.onabort = () => reject(new Cancelled())))
    return await Promise.race([start({ show, signal }), cancelled])
  } finally {
    relax()
    running.delete(controller)
    // Transfers may run side by side, or the next one may follow at once: the overlay stays until the last one has
    // ended.
    setTimeout(() => running.size || transferText.emit(undefined))
  }
}
