import { Cancelled, type Reply, Unanswered } from '@/global/request/reply'

/** One of several files that are sent together. `UploadState` shows its `state`. */
export interface Upload {
  state?: 'sending' | 'sent' | 'failed'
  /** An earlier upload of the file got no response or was cancelled, so the file may have arrived. */
  mayHaveArrived?: boolean
  reply?: Reply
}

/**
 * Uploads several files one after another. If one fails, the others are still sent. If the member cancels one, this
 * throws, and no other follows. Returns the first error, if any. A second call with the same files skips those that were
 * sent.
 */
export async function uploadAll<T extends Upload>(
  items: Iterable<T>,
  send: (item: T) => Promise<Reply>,
): Promise<unknown> {
  const failures: unknown[] = []
  for (const item of items) {
    if (item.state === 'sent') continue
    item.state = 'sending'
    try {
      item.reply = await send(item)
      item.state = 'sent'
    } catch (error) {
      const isCancelled = error instanceof Cancelled
      item.state = isCancelled ? undefined : 'failed'
      item.mayHaveArrived ||= isCancelled || error instanceof Unanswered
      if (isCancelled) throw error
      failures.push(error)
    }
  }
  // `Unanswered` comes first, because the member must know that some files may have arrived already.
  return failures.find(error => error instanceof Unanswered) ?? failures[0]
}
