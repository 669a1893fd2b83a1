import { t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import { ifRefused, Refusal, type Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'

export interface UploadOptions extends SendOptions {
  /** "video"; without it the file is a picture. */
  type?: string
}

type FileOptions = Pick<UploadOptions, 'type' | 'kind' | 'replyNeeds' | 'failText'>

/**
 * Uploads one file from the device, for the `request` of an action. If the server refuses it without a reason, the member
 * reads that the file couldn't be uploaded.
 *
 *     const request = (data: object) => sendFile('photo/upload', this.photoPath, data)
 *     if (await this.send('photo/upload', { sTitle }, { request })) this.goBack()
 */
export function sendFile(
  api: string,
  path: string,
  data?: object,
  { type, failText = 'Can not upload file. Please try again later', ...settings }: FileOptions = {},
): Promise<Reply> {
  const addReason = ifRefused(({ message, reply }) => {
    throw new Refusal(message || t(failText), reply)
  })
  return $http2.upload<Reply>(api, path, { ...data }, type, settings).catch(addReason)
}
