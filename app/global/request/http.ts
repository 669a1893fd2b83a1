import { $site } from '@/settings/site'
import { trackChange } from './changes'
import { HttpError, isRefused, parse, parseReply, readAnswer } from './reply'
import { emptyReplyCache, findKept, keepLater } from './reply-cache'

type Path = string | (() => string)
type Data = object | (() => object | undefined)

export interface HttpSettings {
  /**
   * False asks the site again and lets go of what is kept, which may be older than the answer. Every GET that changes
   * something needs it, and so do polls, searches and refreshes.
   */
  cache?: boolean
  signal?: AbortSignal
  /**
   * Set for what only reads: without an answer within half a minute it counts as lost. An action gets two minutes: the
   * site may have done it, and a second try would do it twice.
   */
  isLoad?: boolean
  /** Set for a change that the site may answer with nothing, or with anything: only a refusal says that it failed. */
  answersNothing?: boolean
  /** Makes the full address of a request that goes to another part of the site. */
  at?: (api: Path) => string
  /** Another server's address, wherever it's reached: neither session nor language go there. */
  isForeign?: boolean
  /** Asked every few seconds by the app itself: what is kept stays, and isn't asked. */
  isPoll?: boolean
}

/** Ride on every request to the site, and to nobody else; the session and the language keep them. */
export const headers: { token: string; kl4lang: string } = { token: '', kl4lang: '' }

const LONGEST_LOAD = 30_000
const LONGEST_ACTION = 120_000

async function request(
  url: string,
  init: RequestInit = {},
  { signal, isLoad, isForeign }: HttpSettings = {},
): Promise<string> {
  const end = new AbortController()
  // On phones a POST goes on when its signal says stop, so nobody waits for it here either.
  const ended = new Promise<never>((_, reject) => (end.signal.onabort = reject))
  const stop = () => end.abort()
  const limit = setTimeout(stop, isLoad ? LONGEST_LOAD : LONGEST_ACTION)
  if (signal?.aborted) stop()
  signal?.addEventListener('abort', stop)

  const ask = async () => {
    const own = !isForeign && url.startsWith($site.siteUrl) ? headers : {}
    const response = await fetch(url, { ...init, signal: end.signal, headers: { ...own, ...init.headers } })
    const text = await response.text()
    if (response.ok) return text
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

/** For what may change something on the site: nothing is kept that may be older than the answer. */
async function requestAfresh(url: string, init: RequestInit, settings: HttpSettings): Promise<any> {
  if (settings.isPoll) return parseReply(await request(url, init, { ...settings, isLoad: true }))
  if (!settings.isLoad)
    return readAnswer(parseReply(await trackChange(request(url, init, settings))), settings.answersNothing)
  emptyReplyCache()
  return parseReply(await request(url, init, settings).finally(emptyReplyCache))
}

const read = (data?: Data) => (typeof data === 'function' ? data() : data)

/** Loads from a full address, also another server's, past the reply cache. */
export async function fetchReply<T = any>(url: string, settings: HttpSettings = {}): Promise<T> {
  return parseReply(await request(url, {}, { ...settings, isLoad: true }))
}

/** The one client through which the app talks to the site. It only transports: `send` shows what went wrong. */
export const $http = {
  /** Good replies are kept for 30 seconds; each caller gets a copy of its own. */
  async get<T = any>(api: Path, data?: Data, settings: HttpSettings = {}): Promise<T> {
    const url = $site.getApiUrl(api, { ...read(data) })
    if (settings.cache === false || settings.isPoll) return requestAfresh(url, {}, settings)

    const kept = findKept(url)
    if (kept !== undefined) return JSON.parse(kept)
    const keep = keepLater(url)
    const text = await request(url, {}, settings)
    const reply = parseReply(text)
    if (!isRefused(reply)) keep(text)
    return reply
  },

  async post<T = any>(api: Path, data?: Data, settings: HttpSettings = {}): Promise<T> {
    const body = read(data)
    const init = body && { body: JSON.stringify(body), headers: { 'Content-Type': 'application/json' } }
    const { at = $site.getApiUrl } = settings
    return requestAfresh(at(api), { method: 'POST', ...init }, settings)
  },

  /** Sends one file of the device with some fields. `params` stays as it is. */
  async upload<T = any>(
    api: Path,
    path: string,
    params: Record<string, unknown> = {},
    type?: string,
    fileKey?: string,
  ): Promise<T> {
    const { $file } = await import('./file')
    return $file.upload<T>($site.getApiUrl(api), path, params, type, fileKey)
  },
}
