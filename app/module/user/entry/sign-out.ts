import { goToPage } from '@/global/navigation/navigation'
import { $history, router } from '@/global/navigation/router'
import { $session, endSession } from '@/global/session/session'

/** For the screens to sign in or up. A session can still be open there if the app was started at their address. */
export function endOldSession(): void {
  if ($session.isOpen()) signOut()
}

/** Ends the session, if there is one, and opens the sign-up. */
export function signOutToSignup(): void {
  if ($session.isOpen()) endSession()
  goToPage('#/app/signup')
}

/** Ends the session. This also empties the back stack, so the open screen is added again if it belongs at the root. */
export function signOut(): void {
  endSession()
  const { history } = router.currentRoute.value.meta
  if (history && history.isRoot) $history.setRoot()
}
