import { Capacitor } from '@capacitor/core'
import { Site } from '@/settings/site'
import { createEvent } from './events'
import { storage } from './storage'

/** What the site answers an action with. A set `error_code` means that it refused. */
export interface Reply {
  error_code?: number | string
  error_message?: string
  message?: string
  [field: string]: any
}

type Path = string | (() => string)
type Data = object | (() => object | undefined)

export interface HttpSettings {
  /**
   * False asks the site again and lets go of what is kept, which may be older than the answer. Every GET that changes
   * something needs it, and so do polls, searches and refreshes.
   */
  cache?: boolean
  signal?: AbortSignal
}

/** The request got no good answer. Status 0: no answer at all. */
export class HttpError extends Error {
  constructor(
    readonly status: number,
    readonly body?: unknown,
  ) {
    super(status ? `The site answered with status ${status}` : 'The site did not answer')
  }
}

/** Ride on every request; the session and the language keep them. */
export const headers: { token: string; kl4lang: string } = { token: '', kl4lang: '' }

/** An `error_code` of 0, "0" or an empty text is no error. */
export function isRefused(reply: unknown): boolean {
  const code = (reply as Reply | null)?.error_code
  return !!code && code !== '0'
}

const CACHE_PERIOD = 30_000
const cache = new Map<string, { text: string; until: number }>()
let generation = 0

/** Also keeps the replies that are still on their way from being stored. */
export function emptyReplyCache(): void {
  cache.clear()
  generation++
}

async function request(url: string, init: RequestInit = {}): Promise<string> {
  let response: Response
  try {
    response = await fetch(url, { ...init, headers: { ...headers, ...init.headers } })
    const text = await response.text()
    if (response.ok) return text
    throw new HttpError(response.status, parse(text))
  } catch (error) {
    throw error instanceof HttpError ? error : new HttpError(0)
  }
}

function parse(text: string): any {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

function parseReply(text: string): any {
  const reply = parse(text)
  if (reply === undefined) throw new HttpError(200, text)
  return reply
}

const read = (data?: Data) => (typeof data === 'function' ? data() : data)

/** A plain GET of a full address, past the reply cache. */
export async function fetchReply<T = any>(url: string): Promise<T> {
  return parseReply(await request(url))
}

/** The one client through which the app talks to the site. It only transports: `send` shows what went wrong. */
export const $http2 = {
  /** Good replies are kept for 30 seconds; each caller gets a copy of its own. */
  async get<T = any>(api: Path, data?: Data, settings: HttpSettings = {}): Promise<T> {
    const url = Site.getApiUrl(api, { ...read(data) })
    const init = { signal: settings.signal }
    if (settings.cache === false) {
      emptyReplyCache()
      return parseReply(await request(url, init).finally(emptyReplyCache))
    }

    const kept = cache.get(url)
    if (kept && kept.until > Date.now()) return JSON.parse(kept.text)
    const started = generation
    const text = await request(url, init)
    const reply = parseReply(text)
    if (started === generation && !isRefused(reply)) cache.set(url, { text, until: Date.now() + CACHE_PERIOD })
    return reply
  },

  async post<T = any>(api: Path, data?: Data, settings: HttpSettings = {}): Promise<T> {
    const body = read(data)
    emptyReplyCache()
    const text = await request(Site.getApiUrl(api), {
      method: 'POST',
      signal: settings.signal,
      ...(body && { body: JSON.stringify(body), headers: { 'Content-Type': 'application/json' } }),
    }).finally(emptyReplyCache)
    return parseReply(text)
  },

  /** Sends one file of the device with some fields. `params` stays as it is. */
  async upload<T = any>(
    api: Path,
    path: string,
    params: Record<string, unknown> = {},
    type?: string,
    fileKey?: string,
  ): Promise<T> {
    return sendFile(encodeURI(Site.getApiUrl(api)), path, params, type, fileKey)
  },

  /** Fetches a file with the overlay and answers its content. */
  async download(url: string): Promise<Blob> {
    const xhr = new XMLHttpRequest()
    xhr.responseType = 'blob'
    xhr.open('GET', url)
    return transfer(xhr, xhr, 'Downloading %s%, please wait ...')
  },

  getFileName,
  getMimetype,
}

/** The same upload to a full address. */
export const $file = {
  upload: <T = any>(url: string, path: string, params: Record<string, unknown> = {}, type?: string, fileKey?: string) =>
    sendFile<T>(encodeURI(url), path, params, type, fileKey),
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
