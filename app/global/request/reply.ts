/** What the site answers. An `error_code` means that it has refused. */
export interface Reply {
  error_code?: number | string
  error_message?: string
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

/** The member has cancelled it. The site may have got it all the same, so nothing sends it again by itself. */
export class Cancelled extends Error {}

/** The site also sends an `error_code` of 0, "0" or an empty text: these are none. */
export function isRefused(reply: unknown): boolean {
  const code = (reply as Reply | null)?.error_code
  return !!code && code !== '0'
}

export function parse(text: string): any {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

export function parseReply(text: string): any {
  const reply = parse(text)
  if (reply === undefined) throw new HttpError(200, text)
  return reply
}

/**
 * What an answer must hold, or the site has failed: the field that the app goes on with, such as the id of what was
 * made. Of several it must hold one. True: anything, because a thing can't be empty as a list can. Without it a load
 * takes whatever comes, and a change takes any record, or with false even nothing.
 */
export type Needs = string | string[] | boolean

export function readAnswer(reply: any, needs?: Needs): any {
  const isRecord = reply !== null && typeof reply === 'object'
  if (needs === false) return isRecord ? reply : {}
  const isGood =
    needs === true
      ? Object.keys(Object(reply)).length > 0
      : isRecord && (!needs || isRefused(reply) || [needs].flat().some(field => reply[field]))
  if (isGood) return reply
  throw new HttpError(200, reply)
}
