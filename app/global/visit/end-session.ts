import { storage } from '@/global/device/storage'
import { headers } from '@/global/request/http2'
import { $session } from '@/global/session/session'
import { $viewer } from '@/global/session/viewer'
import { storeEnteredNow, storeMemberTexts } from './stored-entered'

/*
 * Ends the sessions of members. The app then starts again, so the next member finds nothing of the last one in its memory, and
 * nothing that was still running goes on in their name. Only what the phone has stored must be removed here. After the new
 * start, `ended-sessions.ts` also ends the session on the site.
 */

/**
 * The storage keys of what stays when a session ends. `entered` has the unsent texts of all members, by their ids. Keys such as
 * "chatRead7" say which chat messages the member with this id has read.
 */
const KEPT_KEYS =
  /^(entered|endedSessions|lang|phrases|lastChat|css|cssBuildNumber|disableNotificationSound|device_height)$|VibrateStatus$|Read\d+$/

/**
 * The storage key for the tokens of ended sessions, until the site has ended them, too. Nothing but the request for that
 * uses them, so they can't sign anybody in again.
 */
const ENDED_SESSIONS = 'endedSessions'
export const getEndedSessions = (): string[] => storage.getRecord<string[]>(ENDED_SESSIONS) ?? []
export function setEndedSessions(tokens: string[]): void {
  if (tokens.length) storage.setRecord(ENDED_SESSIONS, tokens)
  else storage.remove(ENDED_SESSIONS)
}

/** Signs the member out, even if the server can't be reached, and starts the app again at `nextScreen`. */
export function endSession(nextScreen: string): void {
  endStoredSession()
  restartApp(nextScreen)
}

/** Signs the member out without a restart. Only for the start of the app, when nothing of theirs has loaded yet. */
export function endStoredSession(): void {
  const token = $session.token()
  if (!token) return
  // If the storage is full, this makes room for the token.
  forgetSession()
  setEndedSessions([...getEndedSessions(), token])
}

/** Removes what the phone has of the member, except for unsent texts. They are there again in the member's next session. */
export function forgetSession(): void {
  storeEnteredNow()
  headers.token = ''
  $viewer.reset()
  storage.clear(KEPT_KEYS)
}

/**
 * Removes also the unsent texts of a member who has deleted their account, and the app's settings. Only what belongs to
 * other members stays. The app must then start again. Until then, what is still running can't store anything.
 */
export function forgetAccount(memberId: string): void {
  forgetSession()
  storage.clear(new RegExp(`^(entered|endedSessions)$|Read(?!${memberId}$)\\d+$`))
  storeMemberTexts(memberId, [])
  storage.close()
}

/** Loads the page anew, with the screen at this address. Until then, what is still running can't store anything. */
export function restartApp(address: string): void {
  storage.close()
  history.replaceState(null, '', address)
  location.reload()
}
