import { headers } from '@/global/request/http2'
import { lockMenus } from '@/global/navigation/menu'
import { $history, router } from '@/global/navigation/router'
import { $session, endSession } from '@/global/session/session'

/** For every screen on which a session begins: opening it is the way to sign out. */
export function openEntrance(): void {
  // The side menus belong to members.
  lockMenus()
  if ($session.isOpen()) signOut()
  headers.token = ''
}

/** The back stack goes with the session, but a screen that is its root stays so. */
export function signOut(): void {
  endSession()
  const { history } = router.currentRoute.value.meta
  if (history && history.isRoot) $history.setRoot()
}
