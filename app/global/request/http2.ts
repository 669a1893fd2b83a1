import { device } from '@/global/device/state'
import { $site } from '@/settings/site'
import { checkReader, trackChange } from './changes'
import { restoreText } from './phone-text'
import {
  Cancelled,
  HttpError,
  type Needs,
  NotSent,
  parse,
  parseAnswer,
  parseReply,
  readAnswer,
  readLoaded,
  Refusal,
  type Reply,
  Unanswered,
} from './reply'
import { emptyReplyCache, findKept, keepLater } from './reply-cache'

type Path = string | (() => string)
type Data = object | (() => object | undefined)

type RequestKind =
  /** It only reads, or does no harm if it's sent twice. After half a minute without an answer it counts as lost. */
  | 'load'
  /** What was read before may no longer hold. */
  | 'change'
  /** The app sends this by itself, perhaps every few seconds. It neither uses the kept replies nor empties them. */
  | 'poll'

export interface HttpSettings {
  /** A GET loads and a POST changes something, unless it says otherwise. */
  kind?: RequestKind
  /** False: no reply that was kept may answer this load, as after a search or a refresh. */
  cache?: boolean
  needs?: Needs
  /** Makes the full address of a request to another part of the site. */
  at?: (api: Path) => string
  signal?: AbortSignal
}

export type UploadSettings = Pick<HttpSettings, 'kind' | 'needs'>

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
  { signal, kind = 'load', isForeign }: HttpSettings & { isForeign?: true } = {},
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
    throw error instanceof HttpError ? error : new HttpError(0)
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

/** `ask` sends it, in whatever way. */
async function fetchNew(ask: () => Promise<string>, { kind, needs }: HttpSettings): Promise<any> {
  if (kind === 'poll') return parseReply(await ask())
  if (kind === 'change') return sendChange(ask, needs)
  // What is kept of other requests would be older than this answer.
  emptyReplyCache()
  return readLoaded(await inSession(ask().finally(emptyReplyCache)), needs)
}

/** The server turns away what is sent before the site does anything, such as a file that is too large. */
function turnAway(error: unknown): never {
  const { status = 0, body } = error instanceof HttpError ? error : {}
  throw status >= 400 && status < 500 ? new Refusal((body as Reply)?.error_message) : error
}

async function sendChange(ask: () => Promise<string>, needs?: Needs): Promise<any> {
  const { isOnline } = device
  try {
    return readAnswer(parseAnswer(await inSession(trackChange(ask().catch(turnAway)))), needs)
  } catch (error) {
    if (error instanceof Refusal || error instanceof Cancelled) throw error
    console.warn(error)
    // Anything else than this means that a file of the device can't be read.
    const { status, body } = error instanceof HttpError ? error : {}
    throw status || (status === 0 && isOnline) ? new Unanswered(status, body) : new NotSent()
  }
}

const read = (data?: Data) => (typeof data === 'function' ? data() : data)

/** Loads from another server, perhaps through the site: the session and the language aren't sent along. */
export async function fetchForeign<T = any>(url: string, settings: HttpSettings = {}): Promise<T> {
  return parseReply(await fetchText(url, {}, { ...settings, isForeign: true }))
}

/** Loads a text that isn't a reply. No other server may answer it. */
export const fetchFile = (url: string): Promise<string> => fetchText(url, { redirect: 'error' })

/** All requests to the site go through here. It only transports: `send` adds what the member sees of it. */
export const $http2 = {
  async get<T = any>(api: Path, data?: Data, { kind = 'load', ...others }: HttpSettings = {}): Promise<T> {
    const url = $site.getApiUrl(api, { ...read(data) })
    const settings = { ...others, kind }
    if (kind === 'load') checkReader(api)
    if (kind === 'load' && others.cache !== false) return fetchKept(url, settings)
    return fetchNew(() => fetchText(url, {}, settings), settings)
  },

  async post<T = any>(api: Path, data?: Data, { kind = 'change', ...others }: HttpSettings = {}): Promise<T> {
    const body = read(data)
    const init = body && { body: JSON.stringify(body), headers: { 'Content-Type': 'application/json' } }
    const { at = $site.getApiUrl } = others
    const settings = { ...others, kind }
    if (kind === 'load') checkReader(api)
    return fetchNew(() => fetchText(at(api), { method: 'POST', ...init }, settings), settings)
  },

  /** Sends one file of the device, with `params` as its fields. */
  async upload<T = any>(
    api: Path,
    path: string,
    params: Record<string, unknown> = {},
    type?: string,
    { kind = 'change', needs }: UploadSettings = {},
  ): Promise<T> {
    const { $file } = await inSession(import('@/global/file/file'))
    const ask = () => $file.upload($site.getApiUrl(api), path, params, type).catch(turnAway)
    return fetchNew(ask, { kind, needs })
  },
}
