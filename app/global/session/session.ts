import { createEvent } from '@/global/events'
import { headers } from '@/global/request/http2'
import { emptyReplyCache } from '@/global/request/reply-cache'
import { storage } from '@/global/device/storage'
import { $viewer, type Viewer } from './viewer'

/**
 * Emitted when somebody has signed in, and when the app starts and the member is still signed in. There is no such event for
 * the end of a session, because the app then starts again: see `end-session.ts`.
 */
export const sessionBegins = createEvent()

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
  const token = String(reply.token || '')
  headers.token = token
  storage.set('token', token)
  $viewer.set(reply)
  emptyReplyCache()
  sessionBegins.emit()
}
