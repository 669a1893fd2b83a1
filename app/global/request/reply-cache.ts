import { isRecent } from '@/global/device/clock'

/** Good replies to GETs are kept for half a minute. */
const PERIOD = 30_000
const kept = new Map<string, { text: string; readAt: number }>()
/** How often the cache was emptied. */
let generation = 0

export function findKept(url: string): string | undefined {
  const entry = kept.get(url)
  return entry && isRecent(entry.readAt, PERIOD) ? entry.text : undefined
}

/**
 * To be called before the request: answers the function that keeps its reply, unless the cache is emptied meanwhile.
 */
export function keepLater(url: string): (text: string) => void {
  const started = generation
  return text => void (started === generation && kept.set(url, { text, readAt: Date.now() }))
}

export function emptyReplyCache(): void {
  kept.clear()
  generation++
}
