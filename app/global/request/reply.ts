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
 * The answer to a change is a record. Anything else means that the site failed, except for requests that answer
 * nothing.
 */
export function readAnswer(reply: unknown, answersNothing = false): Reply {
  if (reply !== null && typeof reply === 'object') return reply
  if (answersNothing) return {}
  throw new HttpError(200, reply)
}
