/** Good replies to GETs are kept for half a minute. */
const PERIOD = 30_000
const kept = new Map<string, { text: string; until: number }>()
/** How often the cache was emptied. */
let generation = 0

export function findKept(url: string): string | undefined {
  const entry = kept.get(url)
  return entry && entry.until > Date.now() ? entry.text : undefined
}

/**
 * To be called before the request: answers the function that keeps its reply, unless the cache is emptied meanwhile.
 */
export function keepLater(url: string): (text: string) => void {
  const started = generation
  return text => void (started === generation && kept.set(url, { text, until: Date.now() + PERIOD }))
}

export function emptyReplyCache(): void {
  kept.clear()
  generation++
}
