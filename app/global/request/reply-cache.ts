const PERIOD = 30_000
const kept = new Map<string, { text: string; until: number }>()
let generation = 0

/** Good replies to GETs, for half a minute. */
export function findKept(url: string): string | undefined {
  const entry = kept.get(url)
  return entry && entry.until > Date.now() ? entry.text : undefined
}

/** Answers the function that keeps a reply, unless the cache was emptied after it was asked for. */
export function keepLater(url: string): (text: string) => void {
  const started = generation
  return text => void (started === generation && kept.set(url, { text, until: Date.now() + PERIOD }))
}

/** Also keeps the replies that are still on their way from being stored. */
export function emptyReplyCache(): void {
  kept.clear()
  generation++
}
