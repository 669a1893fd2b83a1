import { $site } from '@/settings/site'
import { checkReader, trackChange } from './changes'
import { restoreText } from './phone-text'
import {
  Cancelled,
  HttpError,
  lastLoad,
  type Needs,
  parse,
  parseAnswer,
  parseReply,
  readAnswer,
  readLoaded,
} from './reply'
import { emptyReplyCache, findKept, keepLater } from './reply-cache'

type Path = string | (() => string)
type Data = object | (() => object | undefined)

type RequestKind =
  /** It only reads: after half a minute without an answer it counts as lost. */
  | 'load'
  /** What was read before may no longer hold. */
  | 'change'
  /** The app asks this by itself every few seconds. It neither uses the kept replies nor empties them. */
  | 'poll'

export interface HttpSettings {
  /** A GET loads and a POST changes something, unless it says otherwise. */
  kind?: RequestKind
  /** False: no reply that was kept may answer this load, as after a search or a refresh. */
  cache?: boolean
  needs?: Needs
  /** Makes the full address of a request to another part of the site. */
  at?: (api: Path) => string
  /** It goes to another server, perhaps through the site: the session and the language aren't sent along. */
  isForeign?: boolean
  signal?: AbortSignal
}

/** Go along with every request to the site, and to nobody else. The session and the language set them. */
export const headers: { token: string; kl4lang: string } = { token: '', kl4lang: '' }

/** What begins in one session never comes to a good end in another: nothing follows it there, in somebody else's name. */
export function inSession<T>(step: T | Promise<T>): Promise<T> {
  const { token } = headers
  return Promise.resolve(step).finally(() => {
    if (token !== headers.token) throw new Cancelled()
  })
}

const LONGEST_LOAD = 30_000
/** The site may have done what it doesn't answer, and a second try would do it twice. */
const LONGEST_CHANGE = 120_000

async function fetchText(
  url: string,
  init: RequestInit = {},
  { signal, kind = 'load', isForeign }: HttpSettings = {},
): Promise<string> {
  const end = new AbortController()
  // On phones a POST goes on after it was aborted, so this doesn't wait for it to stop.
  const ended = new Promise<never>((_, reject) => (end.signal.onabort = reject))
  const stop = () => end.abort()
  const limit = setTimeout(stop, kind === 'change' ? LONGEST_CHANGE : LONGEST_LOAD)
  if (signal?.aborted) stop()
  signal?.addEventListener('abort', stop)

  const ask = async () => {
    const own = !isForeign && url.startsWith($site.siteUrl) ? headers : {}
    const response = await fetch(url, { ...init, signal: end.signal, headers: { ...own, ...init.headers } })
    const text = await response.text()
    if (response.ok) return init.method === 'POST' ? restoreText(text, response.headers) : text
    throw new HttpError(response.status, parse(text))
  }
  try {
    return await Promise.race([ask(), ended])
  } catch (error) {
    const failure = error instanceof HttpError ? error : new HttpError(0)
    lastLoad.isRefused = [401, 403].includes(failure.status)
    throw failure
  } finally {
    clearTimeout(limit)
  }
}

async function fetchKept(url: string, settings: HttpSettings): Promise<any> {
  const { needs } = settings
  const kept = findKept(url)
  if (kept !== undefined) return readLoaded(kept, needs)
  const keep = keepLater(url)
  const text = await inSession(fetchText(url, {}, settings))
  const reply = readLoaded(text, needs)
  keep(text)
  return reply
}

async function fetchNew(url: string, init: RequestInit, settings: HttpSettings): Promise<any> {
  const { kind, needs } = settings
  if (kind === 'poll') return parseReply(await fetchText(url, init, settings))
  if (kind === 'change')
    return readAnswer(parseAnswer(await inSession(trackChange(fetchText(url, init, settings)))), needs)
  // What is kept of other requests would be older than this answer.
  emptyReplyCache()
  return readLoaded(await inSession(fetchText(url, init, settings).finally(emptyReplyCache)), needs)
}

const read = (data?: Data) => (typeof data === 'function' ? data() : data)

/** Loads from a full address, also of another server. */
export async function fetchReply<T = any>(url: string, settings: HttpSettings = {}): Promise<T> {
  return parseReply(await fetchText(url, {}, settings))
}

/** Loads a text that isn't a reply. No other server may answer it. */
export const fetchFile = (url: string): Promise<string> => fetchText(url, { redirect: 'error' })

/** All requests to the site go through here. It only transports: `send` adds what the member sees of it. */
export const $http2 = {
  async get<T = any>(api: Path, data?: Data, settings: HttpSettings = {}): Promise<T> {
    const url = $site.getApiUrl(api, { ...read(data) })
    const { kind = 'load', cache } = settings
    if (kind === 'load') checkReader(api)
    return kind === 'load' && cache !== false ? fetchKept(url, settings) : fetchNew(url, {}, { ...settings, kind })
  },

  async post<T = any>(api: Path, data?: Data, settings: HttpSettings = {}): Promise<T> {
    const body = read(data)
    const init = body && { body: JSON.stringify(body), headers: { 'Content-Type': 'application/json' } }
    const { at = $site.getApiUrl, kind = 'change' } = settings
    if (kind === 'load') checkReader(api)
    return fetchNew(at(api), { method: 'POST', ...init }, { ...settings, kind })
  },

  /** Sends one file of the device, with `params` as its fields. */
  async upload<T = any>(
    api: Path,
    path: string,
    params: Record<string, unknown> = {},
    type?: string,
    fileKey?: string,
  ): Promise<T> {
    const { $file } = await inSession(import('@/global/file/file'))
    return inSession($file.upload<T>($site.getApiUrl(api), path, params, type, fileKey))
  },
}
