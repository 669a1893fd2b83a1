import { type English, t } from '@/global/language/language'
import { $http2, type UploadSettings } from '@/global/request/http2'
import { Cancelled, ifRefused, Refusal, type Reply, Unanswered } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'

export interface UploadOptions extends SendOptions {
  /** "video"; without it the file is a picture. */
  type?: string
}

interface FileSettings extends UploadSettings {
  type?: string
  /** Shown if the server refuses the file without a reason. */
  failText?: English
}

/**
 * Uploads one file from the device, for the `via` of an action. If the server refuses it without a reason, the member
 * reads that the file couldn't be uploaded.
 *
 *     const via = (data: object) => sendFile('photo/upload', this.photoPath, data)
 *     if (await this.send('photo/upload', { sTitle }, { via })) this.goBack()
 */
export function sendFile(
  api: string,
  path: string,
  data?: object,
  { type, failText = 'Can not upload file. Please try again later', ...settings }: FileSettings = {},
): Promise<Reply> {
  const refused = ifRefused(({ message, reply }) => {
    throw new Refusal(message || t(failText), reply)
  })
  return $http2.upload<Reply>(api, path, { ...data }, type, settings).catch(refused)
}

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
      item.state = error instanceof Cancelled ? undefined : 'failed'
      item.mayHaveArrived ||= error instanceof Unanswered || error instanceof Cancelled
      if (!item.state) throw error
      failures.push(error)
    }
  }
  // `Unanswered` comes first, because the member must know that some files may have arrived already.
  return failures.find(error => error instanceof Unanswered) ?? failures[0]
}
