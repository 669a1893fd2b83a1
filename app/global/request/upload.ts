import type { Controller } from '@/global/base/Controller'
import { $http2 } from './http2'
import type { Reply } from './reply'
import { t } from '@/global/language/language'
import type { SendOptions } from './send'

export interface UploadOptions extends SendOptions {
  /** "video", or else a picture. */
  type?: string
  /** The form field of the file, where it isn't named after its type. */
  fileKey?: string
}

/**
 * Sends one file of the device for a screen, like its `send` with a file along.
 *
 *     const reply = await upload(this, 'photo/upload', this.form.photoPath, this.form)
 *     if (reply) goBack()
 */
export function upload<T = Reply>(
  screen: Controller,
  api: string,
  path: string,
  data: Record<string, unknown> = {},
  { type, fileKey, ...options }: UploadOptions = {},
): Promise<T | undefined> {
  return screen.send<T>(api, data, {
    failText: t('Can not upload file. Please try again later'),
    via: () => $http2.upload(api, path, data, type, fileKey),
    ...options,
  })
}

/**
 * Sends several files one after another and answers a reply for each, in their order; nothing stands where a file did
 * not go through. The others go on, and nobody is told: what that means is up to the screen.
 *
 *     const replies = await uploadAll(this, 'photo/upload', paths)
 *     const ids = replies?.flatMap(reply => reply?.iPhotoId ?? [])
 */
export function uploadAll<T = Reply>(
  screen: Controller,
  api: string,
  paths: string[],
  data: Record<string, unknown> = {},
  options: UploadOptions = {},
): Promise<(T | undefined)[] | undefined> {
  return screen.send(api, data, {
    ...options,
    via: async () => {
      const replies: (T | undefined)[] = []
      for (const path of paths) {
        replies.push(await upload<T>(screen, api, path, data, { quiet: true, ...options, busy: false }))
      }
      return replies
    },
  })
}
