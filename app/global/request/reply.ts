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
 * What the answer must hold, or the site has failed: the field that the app goes on with, such as the id of
 * what was made. Of several it must hold one. Without it any record will do, and with false anything at all.
 */
export type Needs = string | string[] | false

export function readAnswer(reply: unknown, needs?: Needs): Reply {
  const answer = reply !== null && typeof reply === 'object' ? (reply as Reply) : undefined
  if (needs === false) return answer ?? {}
  if (answer && (!needs || [needs].flat().some(field => answer[field]) || isRefused(answer))) return answer
  throw new HttpError(200, reply)
}
