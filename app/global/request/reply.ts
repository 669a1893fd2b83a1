/** What the site answers an action with. A set `error_code` means that it refused. */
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

/** The member stopped waiting. The site may have got it all the same: nothing repeats it by itself. */
export class Cancelled extends Error {}

/** An `error_code` of 0, "0" or an empty text is no error. */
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

/** A change that was made answers with a record. Anything else tells nothing, which some requests do on purpose. */
export function readAnswer(reply: unknown, answersNothing = false): Reply {
  if (reply !== null && typeof reply === 'object') return reply
  if (answersNothing) return {}
  throw new HttpError(200, reply)
}
