/*
 * Parses the server's responses, and defines how a request can fail. A change fails in one of three ways, depending
 * only on what happened to its request:
 *
 * - `Refusal`: the server has refused it.
 * - `NotSent`: it never got to the server, so it can simply be sent again.
 * - `Unanswered`: nobody knows whether the change was made. Sending it again could make it twice, so the app never does
 *   that by itself, and tells the member that it may have arrived.
 */

/** A parsed response. */
export interface Reply {
  message?: string
  [field: string]: any
}

/** No usable response came. Status 0: no response at all. Status 200: one that can't be read, or lacks what the app needs. */
export class HttpError extends Error {
  constructor(
    readonly status = 0,
    /** The parsed response. If it was successful but no JSON, its text. */
    readonly body?: unknown,
  ) {
    super(`Status ${status}`)
  }
}

/** The server has refused the request. `message` is its reason, or empty. */
export class Refusal extends Error {
  constructor(
    reason?: string,
    /** The whole response. */
    readonly reply: Reply = {},
  ) {
    super(reason)
  }
}

export class NotSent extends HttpError {}
export class Unanswered extends HttpError {}

/** For `catch`: calls `onRefusal` after a refusal, and returns the result in place of a response. Rethrows other errors. */
export const ifRefused =
  <T>(onRefusal: (refusal: Refusal) => T) =>
  (error: unknown): T => {
    if (error instanceof Refusal) return onRefusal(error)
    throw error
  }

/**
 * For `catch`: returns an empty list if the response was empty, which is how the server answers some requests for a
 * list without rows.
 */
export function allowEmptyReply(error: unknown): [] {
  if (error instanceof HttpError && error.body === '') return []
  throw error
}

/**
 * Whether this is the beginning of a web page. The server's API never sends one, but a hotel's Wi-Fi does in place of any
 * response, until the member has signed in there.
 */
export const isWebPage = (text: string): boolean => /^\s*<(!doctype|html|head|body|meta|script)\b/i.test(text)

/** For `catch`: returns a response that is plain text and not JSON, which is how the server answers a few requests. */
export function allowPlainText(error: unknown): string {
  const text = error instanceof HttpError && error.body
  if (typeof text === 'string' && !isWebPage(text)) return text
  throw error
}

/**
 * The member has cancelled the request. The server may have received it all the same, so the app doesn't send it again by
 * itself.
 */
export class Cancelled extends Error {}

export function tryParseJson(text: string): any {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

export const isRefused = (reply: any): boolean => !!reply?.error_code && reply.error_code !== '0'

/**
 * What a response must contain, or else the request counts as failed:
 * - the name of a field that the server always sends and that the app can't do without; of several fields at least one
 * - 'any field', for a single item (a list may be empty)
 * - 'nothing': even an empty response to a change is a success
 */
export type ReplyNeeds = string | string[]

function hasNeededField(reply: any, replyNeeds: ReplyNeeds): boolean {
  if (replyNeeds === 'nothing') return true
  if (replyNeeds === 'any field') return Object.keys(Object(reply)).length > 0
  return [replyNeeds].flat().some(field => reply?.[field])
}

/**
 * Whether the server itself has refused a load, as it does with all of them once it has ended the session. A firewall or a
 * hotel's Wi-Fi also responds with 403, for example, but not with JSON.
 */
export function isRefusedByServer(error: unknown): boolean {
  if (error instanceof Refusal) return true
  return error instanceof HttpError && [401, 403].includes(error.status) && error.body !== undefined
}

/** The warnings that some servers send before the JSON, such as "<b>Warning</b>: … on line <b>5</b>". */
const WARNINGS = /^\s*(<br \/>\s*<b>\w+<\/b>: .*? on line <b>\d+<\/b><br \/>\s*)+/s

/** Throws if the server has refused the request, has sent no valid JSON, or lacks what `replyNeeds` names. */
export function readReply(text: string, replyNeeds: ReplyNeeds = 'nothing'): any {
  const reply = tryParseJson(text.replace(WARNINGS, ''))
  if (reply === undefined) throw new HttpError(200, text)
  if (isRefused(reply)) throw new Refusal(reply.error_message || reply.message, reply)
  if (!hasNeededField(reply, replyNeeds)) throw new HttpError(200, reply)
  return reply
}

/**
 * Reads the response to a change. By default any value counts as success, because the member would repeat a change that
 * is reported as failed. A value without fields, such as `true`, becomes `{}`.
 */
export function readChangeReply(text: string, replyNeeds?: ReplyNeeds): any {
  const isEmpty = !text.trim()
  const reply = isEmpty ? undefined : readReply(text)
  const isUsable = replyNeeds ? hasNeededField(reply, replyNeeds) : !isEmpty
  if (!isUsable) throw new HttpError(200, reply)
  const hasFields = reply !== null && typeof reply === 'object'
  return hasFields ? reply : {}
}
