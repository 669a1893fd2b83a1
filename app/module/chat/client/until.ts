import { watch } from 'vue'

/** Ends as soon as it's so, or after so many milliseconds. */
export async function until(isSo: () => boolean, longest?: number): Promise<void> {
  if (isSo()) return
  let end = () => {}
  const ended = new Promise<void>(done => (end = done))
  const stop = watch(isSo, end, { flush: 'sync' })
  const timer = longest && setTimeout(end, longest)
  await ended
  stop()
  clearTimeout(timer)
}
