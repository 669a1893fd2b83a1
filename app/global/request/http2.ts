import { device, onNetworkChange } from '@/global/device/state'
import { $site } from '@/settings/site'
import { trackChange } from './changes'
import { restoreResponseText } from './phone-text'
import { warnInSetup } from './reload-check'
import {
  Cancelled,
  HttpError,
  type ReplyNeeds,
  NotSent,
  tryParseJson,
  readChangeReply,
  readReply,
  Refusal,
  type Reply,
  Unanswered,
} from './reply'
import { emptyReplyCache, findRecentReply, createCacheWriter } from './reply-cache'

// A function is called once, when the request is made.
type Path = string | (() => string)
type Data = object | (() => object | undefined)

export type RequestKind =
  /** Only reads, or does no harm if it's sent twice. Fails after 30 seconds without a response. */
  | 'load'
  /** Changes something, so that what was read before may be outdated. Fails after two minutes without a response. */
  | 'change'
  /** Sent by the app itself, perhaps every few seconds. Neither reads from the cache nor clears it. */
  | 'background'

export interface HttpSettings {
  /** Default: "load" for a GET, "change" for a POST. */
  kind?: RequestKind
  /** False: the response of a load must not come from the cache, for example after a search or a refresh. */
  cache?: boolean
  replyNeeds?: ReplyNeeds
  /** Builds the URL, for requests to another part of the site than its API. */
  toUrl?: (api: Path) => string
  signal?: AbortSignal
  /** The session that a change belongs to, if that isn't the current one. */
  token?: string
}

export type UploadSettings = Pick<HttpSettings, 'kind' | 'replyNeeds'>

/** The session token and the language. They are sent with every request to the site, and never to other servers. */
export const headers: { token: string; kl4lang: string } = { token: '', kl4lang: '' }

const LONGEST_LOAD = 30_000
/** Changes get more time than loads, because the server may still make a change that the app has given up. */
const LONGEST_CHANGE = 120_000

/** Makes one request, and returns the text of its response. Throws if the response has the status of an error. */
async function fetchOnce(url: string, init: RequestInit, isForeign = false): Promise<string> {
  const siteHeaders = !isForeign && url.startsWith($site.siteUrl) ? headers : {}
  const response = await fetch(url, { ...init, headers: { ...siteHeaders, ...init.headers } })
  const text = await response.text()
  if (!response.ok) throw new HttpError(response.status, tryParseJson(text))
  // On phones, Capacitor may change the text of the response to a POST, but of no other.
  return init.method === 'POST' ? restoreResponseText(text, response.headers) : text
}

/**
 * Sends a load, and once more if the phone changes to another network meanwhile, because requests in a broken Wi-Fi can
 * hang. Returns the first response.
 */
function fetchOnEachNetwork(fetchNow: () => Promise<string>): Promise<string> {
  let stopWatching = () => {}
  const resent = new Promise<string>((resolve, reject) => {
    stopWatching = onNetworkChange(() => fetchNow().then(resolve, reject))
  })
  return Promise.race([fetchNow(), resent]).finally(stopWatching)
}

/** Like `fetchOnce`, but gives up after some time, or when the caller's `signal` aborts it. */
async function fetchText(
  url: string,
  init: RequestInit = {},
  { signal, kind = 'load', isForeign }: HttpSettings & { isForeign?: boolean } = {},
): Promise<string> {
  const controller = new AbortController()
  const abort = () => controller.abort()
  // On phones, `abort` doesn't end a POST. This promise rejects all the same, so that nobody waits for the response.
  const aborted = new Promise<never>((_, reject) => (controller.signal.onabort = reject))
  const timer = setTimeout(abort, kind === 'change' ? LONGEST_CHANGE : LONGEST_LOAD)
  if (signal?.aborted) abort()
  signal?.addEventListener('abort', abort)
  const fetchNow = () => fetchOnce(url, { ...init, signal: controller.signal }, isForeign)
  try {
    return await Promise.race([kind === 'load' ? fetchOnEachNetwork(fetchNow) : fetchNow(), aborted])
  } catch (error) {
    throw error instanceof HttpError ? error : new HttpError(0)
  } finally {
    clearTimeout(timer)
    // Ends a request that still hangs in the former network.
    abort()
  }
}

async function fetchThroughCache(url: string, settings: HttpSettings): Promise<any> {
  const { replyNeeds } = settings
  const cached = findRecentReply(url)
  if (cached !== undefined) return readReply(cached, replyNeeds)
  // Created before the request: if the cache is emptied meanwhile, the response is too old for it.
  const writeToCache = createCacheWriter(url)
  const text = await fetchText(url, {}, settings)
  const reply = readReply(text, replyNeeds)
  writeToCache(text)
  return reply
}

/** Makes a request without the cache, and reads its response. */
async function runRequest(
  kind: RequestKind,
  requestText: () => Promise<string>,
  replyNeeds?: ReplyNeeds,
): Promise<any> {
  if (kind === 'background') return readReply(await requestText())
  if (kind === 'change') return sendChange(requestText, replyNeeds)
  // Cached responses to other requests are older than this one will be, and might contradict it. That's also true of those
  // that come while this one is pending, so the cache is emptied twice.
  emptyReplyCache()
  const text = await requestText().finally(emptyReplyCache)
  return readReply(text, replyNeeds)
}

/** The status for a file that is too large. A program in front of the site may send it, without JSON. */
const TOO_LARGE = 413
/** The status with which a Wi-Fi asks the member to sign in. */
const SIGN_IN_TO_WIFI = 511

/**
 * For `catch`: turns a 4xx status into a `Refusal`, because the server has then rejected the request before anything
 * was changed, for example if a file is too large. Rethrows other errors.
 */
function rethrowAsRefusal(error: unknown): never {
  const isRejected = error instanceof HttpError && error.status >= 400 && error.status < 500
  // Without JSON, a 4xx status comes from a firewall, for example.
  const isFromServer = isRejected && (error.body !== undefined || error.status === TOO_LARGE)
  if (!isFromServer) throw error
  const reply = error.body as Reply | undefined
  throw new Refusal(reply?.error_message)
}

async function sendChange(requestText: () => Promise<string>, replyNeeds?: ReplyNeeds): Promise<any> {
  const wasOnline = device.isOnline
  try {
    const text = await trackChange(requestText().catch(rethrowAsRefusal))
    return readChangeReply(text, replyNeeds)
  } catch (error) {
    if (error instanceof Refusal || error instanceof Cancelled) throw error
    console.warn(error)
    // If it isn't an `HttpError`, a file on the device couldn't be read, so nothing was sent.
    if (!(error instanceof HttpError)) throw new NotSent()
    const { status, body } = error
    const wasStopped = (status >= 400 && status < 500) || status === SIGN_IN_TO_WIFI
    const wasOffline = status === 0 && !wasOnline
    if (wasStopped || wasOffline) throw new NotSent(status)
    throw new Unanswered(status, body)
  }
}

const resolveData = (data?: Data) => (typeof data === 'function' ? data() : data)

/** Loads JSON from another server. It never gets the session token, even if the request goes through the site. */
export async function fetchForeign<T = any>(url: string, settings: HttpSettings = {}): Promise<T> {
  return readReply(await fetchText(url, {}, { ...settings, isForeign: true }))
}

/** Loads a text file from the site, such as its stylesheet. Fails on a redirect, which could lead to another server. */
export const fetchTextFile = (url: string): Promise<string> => fetchText(url, { redirect: 'error' })

/** Sends all requests to the site. If one fails, this throws, and only `send` tells the member. */
export const $http2 = {
  async get<T = any>(api: Path, data?: Data, settings: HttpSettings = {}): Promise<T> {
    const { kind = 'load', cache = true } = settings
    const url = $site.getApiUrl(api, { ...resolveData(data) })
    if (kind === 'load') warnInSetup(api)
    if (kind === 'load' && cache) return fetchThroughCache(url, settings)
    return runRequest(kind, () => fetchText(url, {}, settings), settings.replyNeeds)
  },

  async post<T = any>(api: Path, data?: Data, settings: HttpSettings = {}): Promise<T> {
    const { kind = 'change', toUrl = $site.getApiUrl, signal, replyNeeds, token } = settings
    const body = resolveData(data)
    const init = {
      method: 'POST',
      headers: { ...(token && { token }), ...(body && { 'Content-Type': 'application/json' }) },
      ...(body && { body: JSON.stringify(body) }),
    }
    if (kind === 'load') warnInSetup(api)
    const requestText = () => fetchText(toUrl(api), init, { kind, signal })
    return runRequest(kind, requestText, replyNeeds)
  },

  /** Uploads one file from the device, with `params` as the other form fields. */
  async upload<T = any>(
    api: Path,
    path: string,
    params: Record<string, unknown> = {},
    type?: string,
    { kind = 'change', replyNeeds }: UploadSettings = {},
  ): Promise<T> {
    const { $file } = await import('@/global/file/file')
    // Also detects the refusal of an upload that isn't a `change`.
    const requestText = () =>
      $file.upload($site.getApiUrl(api), path, params, type, kind === 'change').catch(rethrowAsRefusal)
    return runRequest(kind, requestText, replyNeeds)
  },
}
