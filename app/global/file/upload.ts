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
  /** For when the site refuses it without saying why. */
  failText?: English
}

/**
 * Sends one file of the device, for the `via` of an action: the member reads that it was the file that was refused.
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

/** One of several files that are sent together. Its `state` can be drawn by `UploadState`. */
export interface Upload {
  state?: 'sending' | 'sent' | 'failed'
  /** No answer has come once, or it was cancelled on its way: it may be there. */
  mayHaveArrived?: boolean
  reply?: Reply
}

/**
 * Sends several files one after another. If one fails, the others are sent all the same; if one is cancelled, no other
 * follows. Called again, this sends only those that haven't arrived. Answers why the first has failed, if any has.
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
  // Before anything else the member must know that some may be there already.
  return failures.find(error => error instanceof Unanswered) ?? failures[0]
}
