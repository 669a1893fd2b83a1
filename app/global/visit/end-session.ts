import { unregisterPushes } from '@/global/device/push'
import { storage } from '@/global/device/storage'
import { $http2, headers } from '@/global/request/http2'
import { $session } from '@/global/session/session'
import { $viewer } from '@/global/session/viewer'
import { storeEnteredNow, storeMemberTexts } from './stored-entered'

/*
 * Ends the sessions of members. The app then starts again, so the next member finds nothing of the last one in its memory, and
 * nothing that was still running goes on in their name. Only what the phone has stored must be removed here.
 */

/**
 * The storage keys of what stays when a session ends. `entered` has the unsent texts of all members, by their ids. Keys such as
 * "chatRead7" say which chat messages the member with this id has read.
 */
const KEPT_KEYS =
  /^(entered|lang|phrases|lastChat|css|cssBuildNumber|disableNotificationSound|device_height)$|VibrateStatus$|Read\d+$/

/** Signs the member out, even if the server can't be reached, and starts the app again at `nextScreen`. */
export function endSession(nextScreen: string): void {
  endStoredSession()
  restartApp(nextScreen)
}

/** Signs the member out without a restart. Only for the start of the app, when nothing of theirs has loaded yet. */
export function endStoredSession(): void {
  headers.token = $session.token()
  if (!headers.token) return
  $http2.post('user/logout').catch(() => {})
  forgetSession()
}

/** Removes what the phone has of the member, except for unsent texts. They are there again in the member's next session. */
export function forgetSession(): void {
  storeEnteredNow()
  void unregisterPushes()
  headers.token = ''
  $viewer.reset()
  storage.clear(KEPT_KEYS)
}

/**
 * Removes also the unsent texts of a member who has deleted their account, and the app's settings. The app must then start
 * again. Until then, what is still running can't store anything.
 */
export function forgetAccount(memberId: string): void {
  forgetSession()
  storage.clear(/^entered$/)
  storeMemberTexts(memberId, [])
  storage.close()
}

/** Loads the page anew, with the screen at this address. Until then, what is still running can't store anything. */
export function restartApp(address: string): void {
  storage.close()
  history.replaceState(null, '', address)
  location.reload()
}
