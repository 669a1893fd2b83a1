/*
 * A change ends without success in one of three ways. What has become of its request decides which one it is, and not
 * whoever has sent it:
 *
 * - `Refusal`: the site has refused it.
 * - `NotSent`: it never left the phone, so it can simply be sent again.
 * - `Unanswered`: nobody knows. Sent again it may be there twice: nothing does that by itself, and the member reads so.
 */

/** What the site answers. */
export interface Reply {
  message?: string
  [field: string]: any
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

/** The site has refused. The message is its reason, or empty. */
export class Refusal extends Error {
  constructor(
    reason?: string,
    /** What else it has said. */
    readonly reply: Reply = {},
  ) {
    super(reason)
  }
}

export class NotSent extends Error {}
export class Unanswered extends HttpError {}

/** For `catch`, where a refusal is an answer like any other. */
export const ifRefused =
  <T>(answer: (refusal: Refusal) => T) =>
  (error: unknown): T => {
    if (error instanceof Refusal) return answer(error)
    throw error
  }

/** For `catch`, where the site may answer with nothing at all for a list without rows. */
export function readEmptyList(error: unknown): [] {
  if (error instanceof HttpError && error.body === '') return []
  throw error
}

/** The member has cancelled it. The site may have got it all the same, so nothing sends it again by itself. */
export class Cancelled extends Error {}

export function parse(text: string): any {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** The site also sends an `error_code` of 0, "0" or an empty text: these are none. */
export const isRefused = (reply: any): boolean => !!reply?.error_code && reply.error_code !== '0'

export function parseReply(text: string): any {
  const reply = parse(text)
  if (reply === undefined) throw new HttpError(200, text)
  if (isRefused(reply)) throw new Refusal(reply.error_message || reply.message, reply)
  return reply
}

/** The same for a change, to which the site may say nothing. */
export const parseAnswer = (text: string): any => (text.trim() ? parseReply(text) : undefined)

/**
 * What an answer must hold, or the site has failed: a field that the app can't go on without, and that the site always
 * sends. Of several it must hold one. True: anything, because a thing can't be empty as a list can. False, for a
 * change: the site may even say nothing.
 */
export type Needs = string | string[] | boolean

const isRecord = (reply: unknown) => reply !== null && typeof reply === 'object'

function lacks(reply: any, needs: Needs): boolean {
  if (needs === true) return !Object.keys(Object(reply)).length
  return ![needs].flat().some(field => field && reply?.[field])
}

/** The site may refuse to send anything because the session has ended: no answer says so. */
export const mayNeedSession = (error: unknown): boolean =>
  error instanceof Refusal ||
  (error instanceof HttpError && ([401, 403].includes(error.status) || typeof error.body === 'string'))

/** What the site sends to who only reads. */
export function readLoaded(text: string, needs?: Needs): any {
  const reply = parseReply(text)
  if (needs && lacks(reply, needs)) throw new HttpError(200, reply)
  return reply
}

/**
 * What the site answers to a change. Without an `error_code` that is done, whatever else it says, and must not be told
 * as a failure: the member would do it once more. A value that has no fields becomes an empty record.
 */
export function readAnswer(reply: any, needs?: Needs): any {
  const isMissing = needs ? lacks(reply, needs) : reply === undefined && needs !== false
  if (isMissing) throw new HttpError(200, reply)
  return isRecord(reply) ? reply : {}
}
