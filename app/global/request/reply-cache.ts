import { isRecent } from '@/global/device/clock'

/** Successful responses to GET requests are cached for 30 seconds. */
const MAX_AGE = 30_000
let replies = new Map<string, { text: string; readAt: number }>()

export function findRecentReply(url: string): string | undefined {
  const entry = replies.get(url)
  return entry && isRecent(entry.readAt, MAX_AGE) ? entry.text : undefined
}

/** To be called before the request. Returns a function that caches its response, unless the cache was emptied since. */
export function createCacheWriter(url: string): (text: string) => void {
  // Once the cache was emptied, this is an old map that nobody reads.
  const openReplies = replies
  return text => void openReplies.set(url, { text, readAt: Date.now() })
}

export function emptyReplyCache(): void {
  replies = new Map()
}
