import { headers } from '@/global/request/http'
import { lockMenus } from '@/global/navigation/menu'
import { goToPage } from '@/global/navigation/navigation'
import { $history, router } from '@/global/navigation/router'
import { $session, endSession } from '@/global/session/session'

/** For every screen on which a session begins: the last one is over, also where the app starts there. */
export function openEntrance(): void {
  // The side menus belong to members.
  lockMenus()
  if ($session.isOpen()) signOut()
  headers.token = ''
}

/** Signs out, and leads back to where everybody begins. */
export function leaveApp(): void {
  if ($session.isOpen()) endSession()
  goToPage('#/app/signup')
}

/** The back stack goes with the session, but a screen that is its root stays so. */
export function signOut(): void {
  endSession()
  const { history } = router.currentRoute.value.meta
  if (history && history.isRoot) $history.setRoot()
}
