import { Cancelled, Unanswered } from '@/global/request/reply'

/** One of several files that are sent together. */
export interface Upload {
  /**
   * How far the upload has come. Undefined until the first attempt.
   *
   * - `failed`: the file hasn't arrived.
   * - `unanswered`: the upload got no response, so the file may have arrived.
   * - `interrupted`: likewise, because the member has cancelled the upload. It isn't shown as a failure.
   */
  state?: 'sending' | 'sent' | 'failed' | 'unanswered' | 'interrupted'
}

/** Whether nobody knows if the file has arrived. So it must be searched for on the server before it's sent again. */
export const mayHaveArrived = ({ state }: Upload): boolean => state === 'unanswered' || state === 'interrupted'

/**
 * Uploads several files one after another. If some fail, the others are still sent, and this returns the first error. It only
 * throws if the member cancels a file, and then sends no others. A second call with the same files skips those that were
 * sent. `send` is told whether the file may have arrived already.
 */
export async function uploadAll<T extends Upload>(
  files: Iterable<T>,
  send: (file: T, isUnsure: boolean) => Promise<unknown>,
): Promise<unknown> {
  const failures: unknown[] = []
  for (const file of files) {
    if (file.state === 'sent') continue
    const isUnsure = mayHaveArrived(file)
    file.state = 'sending'
    try {
      await send(file, isUnsure)
      file.state = 'sent'
    } catch (error) {
      if (error instanceof Cancelled) {
        file.state = 'interrupted'
        throw error
      }
      // If only the new attempt has failed, the file may still have arrived with the earlier one.
      file.state = isUnsure || error instanceof Unanswered ? 'unanswered' : 'failed'
      failures.push(error)
    }
  }
  // `Unanswered` comes first, because the member must know that some files may have arrived already.
  return failures.find(error => error instanceof Unanswered) ?? failures[0]
}
