import { type English, t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import { Cancelled, readAnswer, Refusal, type Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'

export interface UploadOptions extends SendOptions {
  /** "video"; without it the file is a picture. */
  type?: string
}

const FAILED = 'Can not upload file. Please try again later'

/**
 * Sends one file of the device, for the `via` of an action: the member reads that it was the file that couldn't be sent.
 *
 *     const via = (data: object) => sendFile('photo/upload', this.photoPath, data)
 *     if (await this.send('photo/upload', { sTitle }, { via })) this.goBack()
 */
export async function sendFile(
  api: string,
  path: string,
  data?: object,
  { type, needs, failText }: Pick<UploadOptions, 'type' | 'needs' | 'failText'> = {},
): Promise<Reply> {
  try {
    return readAnswer(await $http2.upload(api, path, { ...data }, type), needs)
  } catch (error) {
    return failUpload(error, failText)
  }
}

/** Says so, unless the site has given a reason. */
export function failUpload(error: unknown, text: English = FAILED): never {
  if (error instanceof Cancelled || (error instanceof Refusal && error.message)) throw error
  console.warn(error)
  throw new Refusal(t(text))
}

/** One of several files that are sent together. Its `state` can be drawn by `UploadState`. */
export interface Upload {
  state?: 'sending' | 'sent' | 'failed'
  reply?: Reply
  /** Why it has failed, if the site has said so. */
  reason?: string
}

/**
 * Sends several files one after another. If one fails, the others are sent all the same; if one is cancelled, no other
 * follows. Called again, this sends only those that haven't arrived. Answers what the member is to read about the first
 * that failed, if any.
 */
export async function uploadAll<T extends Upload>(
  items: T[],
  send: (item: T) => Promise<Reply>,
  failText: English = FAILED,
): Promise<Refusal | undefined> {
  for (const item of items) if (item.state !== 'sent') await sendOne(item, send)
  const failed = items.find(item => item.state === 'failed')
  return failed && new Refusal(failed.reason || t(failText))
}

async function sendOne<T extends Upload>(item: T, send: (item: T) => Promise<Reply>): Promise<void> {
  item.state = 'sending'
  try {
    item.reply = readAnswer(await send(item))
    item.state = 'sent'
  } catch (error) {
    item.state = error instanceof Cancelled ? undefined : 'failed'
    if (!item.state) throw error
    console.warn(error)
    item.reason = error instanceof Refusal ? error.message : undefined
  }
}
