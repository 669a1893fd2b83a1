import { discardOpenInputs } from '@/global/visit/entered'
import { goBack } from './navigation'
import { $site } from '@/settings/site'
import { $history, getScreenKey, resetHome, router } from './router'

const toScreenKey = (path: string) => getScreenKey(router.resolve(path))

/** Removes the page of a deleted item, with all its tabs, from the back stack. It's no longer the home screen either. */
export function removeFromBackStack(path: string): void {
  const deletedKey = toScreenKey(path)
  const otherEntries = $history.splice(path)
  // The tabs of a page have other paths, but the same key.
  for (const entry of otherEntries) if (toScreenKey(entry.path) === deletedKey) $history.splice(entry.path)
  if (toScreenKey('/' + $site.home) === deletedKey) resetHome()
}

/** Leaves the page of a deleted item: goes to `list` if there is one, or else back. */
export function leaveDeletedPage(list?: string): void {
  removeFromBackStack(router.currentRoute.value.path)
  discardOpenInputs()
  if (list) $history.backTo(list)
  else void goBack()
}
