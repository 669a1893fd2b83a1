import { createEvent } from '@/global/events'
import { $http2, headers } from '@/global/request/http2'
import { emptyReplyCache } from '@/global/request/reply-cache'
import { storage } from '@/global/device/storage'
import { $viewer, type Viewer } from './viewer'

/**
 * Every module that keeps data of the member loads it at `sessionBegins`, and deletes it at `sessionEnds`. A session also
 * begins when the app starts and the member is still signed in.
 */
export const sessionBegins = createEvent()
export const sessionEnds = createEvent()

export const $session = {
  /** At the start it's only in the storage. Later the memory counts, because the device may lose what it has stored. */
  token: (): string => headers.token || (storage.get('token') ?? ''),
  isOpen: (): boolean => !!$session.token(),
}

/** Resumes the session that was open when the app was closed. Must be called before the first request. */
export function resumeStoredSession(): void {
  headers.token = $session.token()
  if (headers.token) sessionBegins.emit()
}

/** Begins a session with the server's response to a sign-in. */
export function startSession(reply: Viewer): void {
  // Ends the last member's session. If there is no member, the session belongs to a sign-up, which this sign-in completes.
  if ($session.isOpen() && $viewer.isKnown()) forgetSession()
  const token = String(reply.token || '')
  headers.token = token
  storage.set('token', token)
  $viewer.set(reply)
  emptyReplyCache()
  sessionBegins.emit()
}

/** Signs the member out, even if the server can't be reached. */
export function endSession(): void {
  if ($session.isOpen()) $http2.post('user/logout').catch(() => {})
  forgetSession()
}

/** Ends the session without telling the server, which may have ended it already. */
export function forgetSession(): void {
  // This comes first, because some listeners send a last request, which needs the token.
  sessionEnds.emit()
  headers.token = ''
  storage.remove('token')
  $viewer.reset()
  emptyReplyCache()
}
