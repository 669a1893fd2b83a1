import { Capacitor } from '@capacitor/core'
import { type English, t } from '@/global/language/language'
import { Cancelled } from '@/global/request/reply'
import { runningTransfers, transferText } from './running-transfers'

/**
 * What an upload or a download gets: it reports its progress with `show`, and `signal` aborts it when the member
 * cancels.
 */
export interface Progress {
  show: (done: number, total: number) => void
  signal: AbortSignal
}

/**
 * An iPhone reports the progress of an upload only at the end. Until then the text has no number, because an upload at
 * 0% would look stuck.
 */
function describeProgress(text: English, percent: number): string {
  const isUnknown = percent === 0 && Capacitor.getPlatform() === 'ios'
  return isUnknown ? t(text, '').replace(/ ?%/, '') : t(text, percent)
}

/**
 * Keeps the screen on, because an iPhone that locks itself, as it does after half a minute, also ends its transfers.
 * The phone drops this lock whenever the app is in the background, so it's requested again after that. Returns the
 * function that releases it.
 */
function keepScreenOn(): () => void {
  let lock: Promise<WakeLockSentinel | undefined> | undefined
  const requestLock = () => (lock = navigator.wakeLock?.request('screen').catch(() => undefined))
  void requestLock()
  document.addEventListener('visibilitychange', requestLock)
  return () => {
    document.removeEventListener('visibilitychange', requestLock)
    void lock?.then(lock => lock?.release())
  }
}

/**
 * Runs one or several uploads or downloads, while an overlay with `progressText` covers the screen. In that text, "%s"
 * becomes the percentage.
 */
export async function runTransfer<T>(progressText: English, start: (progress: Progress) => Promise<T>): Promise<T> {
  const controller = new AbortController()
  const { signal } = controller
  const showProgress = (done: number, total: number) => {
    // Some transfers go on after they were cancelled, and still report their progress.
    if (runningTransfers.has(controller))
      transferText.emit(describeProgress(progressText, Math.floor((done * 100) / total)))
  }
  runningTransfers.add(controller)
  // Shows the overlay at once.
  showProgress(0, 1)
  const releaseLock = keepScreenOn()
  try {
    const cancelled = new Promise<never>((_, reject) => (signal.onabort = () => reject(new Cancelled())))
    return await Promise.race([start({ show: showProgress, signal }), cancelled])
  } finally {
    releaseLock()
    runningTransfers.delete(controller)
    // Hides the overlay once no transfer is running. Not at once, because the next one may follow immediately.
    setTimeout(() => {
      if (!runningTransfers.size) transferText.emit(undefined)
    })
  }
}
