import { watch } from 'vue'

export const wait = (time: number): Promise<unknown> => new Promise(done => setTimeout(done, time))

/** Resolves as soon as `isSo` returns true. */
export async function until(isSo: () => boolean): Promise<void> {
  if (!isSo()) await new Promise(done => watch(isSo, done, { once: true, flush: 'sync' }))
}
