import { createEvent } from '@/global/events'
import { $http, headers } from '@/global/request/http'
import { emptyReplyCache } from '@/global/request/reply-cache'
import { storage } from '@/global/device/storage'
import { $viewer, type Member } from './viewer'

/**
 * Everything that holds something of the member listens here: it loads when a session begins (also at a start with a
 * stored token) and lets go when it ends.
 */
export const sessionBegins = createEvent()
export const sessionEnds = createEvent()

export const $session = {
  token: (): string => storage.get('token') ?? '',
  isOpen: (): boolean => !!$session.token(),
}

/** Picks up the session that the last run left, before the first request goes out. */
export function resumeSession(): void {
  headers.token = $session.token()
  if (headers.token) sessionBegins.emit()
}

/** Every way of signing in ends here. */
export function startSession(reply: Member): void {
  if ($session.isOpen()) forgetSession()
  const token = String(reply.token || '')
  headers.token = token
  storage.set('token', token)
  $viewer.set(reply)
  emptyReplyCache()
  sessionBegins.emit()
}

/** Signs out. The request still carries the token that it ends; its reply doesn't matter. */
export function endSession(): void {
  if ($session.isOpen()) $http.post('user/logout').catch(() => {})
  forgetSession()
}

/** Ends it on this side only: the site may have ended it already. */
export function forgetSession(): void {
  // A listener's last request still carries the token.
  sessionEnds.emit()
  headers.token = ''
  storage.remove('token')
  $viewer.reset()
  emptyReplyCache()
}
