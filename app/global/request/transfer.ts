import { Capacitor } from '@capacitor/core'
import { storage } from '@/global/device/storage'
import { createEvent } from '@/global/events'
import { HttpError, parseReply } from './reply'
import { emptyReplyCache } from './reply-cache'

/** Files on their way to the site and back, at full addresses, with the overlay that blocks the screen meanwhile. */
export const $file = {
  /** Sends one file of the device with some fields. `params` stays as it is. */
  upload: <T = any>(url: string, path: string, params: Record<string, unknown> = {}, type?: string, fileKey?: string) =>
    sendFile<T>(encodeURI(url), path, params, type, fileKey),

  async download(url: string): Promise<Blob> {
    const xhr = new XMLHttpRequest()
    xhr.responseType = 'blob'
    xhr.open('GET', url)
    return transfer(xhr, xhr, 'Downloading %s%, please wait ...')
  },

  getFileName,
  getMimetype,
}

/** Texts for the overlay that blocks the screen during a transfer; the shell draws it. Nothing means: take it away. */
export const transferText = createEvent<string | undefined>()

async function sendFile<T>(
  url: string,
  path: string,
  params: Record<string, unknown>,
  type?: string,
  fileKey?: string,
): Promise<T> {
  const name = getFileName(path, type)
  const content = await fetch(path).then(
    file => file.blob(),
    () => Promise.reject(new HttpError(0)),
  )
  const form = new FormData()
  const fields = { ...params, token: storage.get('token') ?? '', sTitle: params.sTitle || name }
  for (const [key, value] of Object.entries(fields)) {
    if (value !== undefined && value !== null) form.append(key, toField(value))
  }
  form.append(
    fileKey || (type === 'video' ? 'video' : 'image'),
    new File([content], name, { type: getMimetype(type) }),
    name,
  )

  const xhr = new XMLHttpRequest()
  xhr.open('POST', url)
  emptyReplyCache()
  const text = await transfer<string>(xhr, xhr.upload, 'Uploading %s%, please wait ...', form).finally(emptyReplyCache)
  return parseReply(text)
}

const toField = (value: unknown) =>
  value instanceof Blob ? value : typeof value === 'object' ? JSON.stringify(value) : String(value)

let transfers = 0

function transfer<T>(xhr: XMLHttpRequest, progress: XMLHttpRequestEventTarget, text: string, body?: FormData) {
  const show = (percent: number) => transferText.emit(text.replace('%s', String(percent)))
  transfers++
  show(0)
  progress.onprogress = event => {
    if (event.lengthComputable && event.total) show(Math.floor((event.loaded * 100) / event.total))
  }
  return new Promise<T>((resolve, reject) => {
    xhr.onload = () =>
      xhr.status >= 200 && xhr.status < 300 ? resolve(xhr.response) : reject(new HttpError(xhr.status, xhr.response))
    xhr.onerror = xhr.onabort = xhr.ontimeout = () => reject(new HttpError(0))
    xhr.send(body)
  }).finally(() => {
    // Two transfers share the overlay: the last one to end takes it away.
    if (--transfers === 0) transferText.emit(undefined)
  })
}

const isIos = () => Capacitor.getPlatform() === 'ios'

function getMimetype(type?: string): string {
  if (type !== 'video') return 'image/jpeg'
  return isIos() ? 'video/quicktime' : 'video/mp4'
}

/** Never empty: a server drops a file without a name. */
function getFileName(path: string, type?: string): string {
  const last = path.slice(path.lastIndexOf('/') + 1)
  if (type === 'video') return isIos() ? last : last + '.mp4'
  if (path.endsWith('jpg')) return last
  return (/id=([\w-]+)/.exec(path)?.[1] ?? last) + '.jpg'
}
