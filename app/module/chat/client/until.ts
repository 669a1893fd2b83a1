import { watch } from 'vue'

/** Ends as soon as it's so, and after so many milliseconds in any case. */
export async function until(isSo: () => boolean, longest: number): Promise<void> {
  if (isSo()) return
  let end = () => {}
  const ended = new Promise<void>(done => (end = done))
  const stop = watch(isSo, end, { flush: 'sync' })
  const timer = setTimeout(end, longest)
  await ended
  stop()
  clearTimeout(timer)
}
