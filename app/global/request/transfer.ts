import { createEvent } from '@/global/events'
import { Cancelled } from './reply'

/** How a transfer tells how far it is, and learns that nobody waits for it any longer. */
export interface Progress {
  show: (done: number, total: number) => void
  signal: AbortSignal
}

/** Texts for the overlay that blocks the screen during a transfer; the shell draws it. Nothing means: take it away. */
export const transferText = createEvent<string | undefined>()

const running = new Set<AbortController>()

/** Ends the wait for all that is on its way. */
export const cancelTransfers = (): void => running.forEach(one => one.abort())

/** Runs one with the overlay over the screen. The text's `%s` becomes the whole percentage. */
export async function transfer<T>(text: string, start: (progress: Progress) => Promise<T>): Promise<T> {
  const one = new AbortController()
  const { signal } = one
  const show = (done: number, total: number) => {
    if (running.has(one)) transferText.emit(text.replace('%s', String(Math.floor((done * 100) / total))))
  }
  running.add(one)
  show(0, 1)
  try {
    const cancelled = new Promise<never>((_, reject) => (signal.onabort = () => reject(new Cancelled())))
    return await Promise.race([start({ show, signal }), cancelled])
  } finally {
    running.delete(one)
    // Two may share the overlay, and the next of several follows at once: it stays until the last one has ended.
    setTimeout(() => running.size || transferText.emit(undefined))
  }
}
