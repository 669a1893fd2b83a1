import { removeCookies } from '@/global/device/cookies'
import { Pace } from '@/global/device/pace'
import { registerPushes, unregisterPushes } from '@/global/device/push'
import { $http2 } from '@/global/request/http2'
import { ifRefused } from '@/global/request/reply'
import { $session } from '@/global/session/session'
import { getEndedSessions, setEndedSessions } from './end-session'

/**
 * Ends on the site what `endSession` has ended on this phone, and the member's push notifications. Without a connection,
 * this is repeated until the site has answered, also after the next start of the app.
 */
export function endOnSite(): void {
  new Pace(endNextSession).runNow()
  if (!$session.isOpen()) removeTraces()
}

/** Ends what the phone itself does for the last member. Without a connection, Android goes on receiving their pushes. */
export function removeTraces(): void {
  void unregisterPushes()
  // The next member's requests must not carry them.
  removeCookies().catch(console.warn)
}

async function endNextSession(pace: Pace) {
  const [token, ...others] = getEndedSessions()
  if (!token) return pace.stop()
  try {
    // A refusal means that the site has ended this session before.
    await $http2.post('user/logout', undefined, { token, replyNeeds: 'nothing' }).catch(ifRefused(() => {}))
  } catch {
    return pace.scheduleRetry()
  }
  setEndedSessions(others)
  // Now there is a connection. If somebody else has signed in meanwhile, the site may have ended their pushes, too.
  void ($session.isOpen() ? registerPushes() : unregisterPushes())
  pace.runNow()
}
