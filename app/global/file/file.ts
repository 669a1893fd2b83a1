import { Capacitor } from '@capacitor/core'
import { headers } from '@/global/request/http2'
import { HttpError, tryParseJson } from '@/global/request/reply'
import { type Progress, runTransfer } from './transfer'

/** The fields of a form, and one file from the device. */
export interface FileForm {
  fields: [name: string, value: string][]
  file: { field: string; path: string; name: string; type: string }
  /** False if nobody sees the file until something else is sent, such as the text of a post. */
  isChange: boolean
}

/** Uploads and downloads files. */
export const $file = {
  /** Uploads one file from the device, with `params` as the other form fields. Returns the text of the response. */
  upload(
    url: string,
    path: string,
    params: Record<string, unknown> = {},
    type?: string,
    isChange = true,
  ): Promise<string> {
    const name = getFileName(path, type)
    const fields = { ...params, token: headers.token, sTitle: params.sTitle || name }
    const form: FileForm = {
      fields: Object.entries(fields)
        .filter(([, value]) => !isMissing(value))
        .map(([key, value]) => [key, toFieldText(value)]),
      file: { field: type === 'video' ? 'video' : 'image', path, name, type: getMimetype(type) },
      isChange,
    }
    const send = Capacitor.isNativePlatform() ? uploadOnPhone : uploadInBrowser
    return runTransfer('Uploading %s%, please wait ...', progress => send(encodeURI(url), form, progress))
  },

  download: (url: string): Promise<Blob> =>
    runTransfer('Downloading %s%, please wait ...', progress => {
      const xhr = new XMLHttpRequest()
      xhr.responseType = 'blob'
      xhr.open('GET', url)
      return sendXhr<Blob>(xhr, progress)
    }),

  getFileName,
  getMimetype,
}

const isMissing = (value: unknown) => value === undefined || value === null
const toFieldText = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value))

async function uploadOnPhone(url: string, form: FileForm, progress: Progress): Promise<string> {
  const { streamForm } = await import('./stream-form')
  return streamForm(url, form, progress)
}

async function uploadInBrowser(url: string, { fields, file }: FileForm, progress: Progress): Promise<string> {
  const content = await fetch(file.path).then(reply => reply.blob())
  progress.signal.throwIfAborted()
  const body = new FormData()
  for (const [name, value] of fields) body.append(name, value)
  body.append(file.field, new File([content], file.name, { type: file.type }), file.name)
  const xhr = new XMLHttpRequest()
  xhr.open('POST', url)
  return sendXhr<string>(xhr, progress, body)
}

function sendXhr<T>(xhr: XMLHttpRequest, { show, signal }: Progress, body?: FormData) {
  const transfer: XMLHttpRequestEventTarget = body ? xhr.upload : xhr
  transfer.onprogress = event => {
    if (event.lengthComputable && event.total) show(event.loaded, event.total)
  }
  signal.addEventListener('abort', () => xhr.abort())
  return new Promise<T>((resolve, reject) => {
    xhr.onload = () =>
      xhr.status >= 200 && xhr.status < 300
        ? resolve(xhr.response)
        : reject(new HttpError(xhr.status, tryParseJson(xhr.response)))
    xhr.onerror = xhr.onabort = xhr.ontimeout = () => reject(new HttpError(0))
    xhr.send(body)
  })
}

const isIos = () => Capacitor.getPlatform() === 'ios'

/** The type to upload a file with. Pictures are JPEGs by then, and videos have the format of the phone. */
function getMimetype(type?: string): string {
  if (type !== 'video') return 'image/jpeg'
  return isIos() ? 'video/quicktime' : 'video/mp4'
}

/**
 * Returns the name under which a file is uploaded. Many addresses on a phone contain only a number:
 * "content://media/images?id=5412" becomes "5412.jpg". The name is never empty: the server would drop the file.
 */
function getFileName(path: string, type?: string): string {
  const last = path.slice(path.lastIndexOf('/') + 1)
  if (type === 'video') return decodeURIComponent(last) + (isIos() ? '' : '.mp4')
  if (path.endsWith('jpg')) return last
  return (/id=([\w-]+)/.exec(path)?.[1] ?? last) + '.jpg'
}
