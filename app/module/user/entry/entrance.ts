import { headers } from '@/global/request/http2'
import { disableMenuSwipe } from '@/global/navigation/menu'
import { goToPage } from '@/global/navigation/navigation'
import { $history, router } from '@/global/navigation/router'
import { $session, endSession } from '@/global/session/session'

/** For every screen on which a session begins. Ends the last session, also if the app was started here. */
export function openEntrance(): void {
  // The side menus belong to members.
  disableMenuSwipe()
  if ($session.isOpen()) signOut()
  headers.token = ''
}

/** Signs out and opens the sign-up. */
export function signOutToSignup(): void {
  if ($session.isOpen()) endSession()
  goToPage('#/app/signup')
}

/** Ending the session empties the way back: if this screen is its root, it's put back as that. */
export function signOut(): void {
  endSession()
  const { history } = router.currentRoute.value.meta
  if (history && history.isRoot) $history.setRoot()
}
