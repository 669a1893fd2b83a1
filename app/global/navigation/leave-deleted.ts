import { dropEntered } from '@/global/base/entered'
import { goBack } from './navigation'
import { $site } from '@/settings/site'
import { $history, getScreenKey, resetHome, router } from './router'

const getKey = (path: string) => getScreenKey(router.resolve(path))

/** Goes back from the page of a deleted item. No way back leads to it any more, nor to its other tabs. */
export function leaveDeleted(): void {
  const deleted = getKey(router.currentRoute.value.path)
  for (const { path } of $history.splice()) if (getKey(path) === deleted) $history.splice(path)
  if (getKey('/' + $site.home) === deleted) resetHome()
  dropEntered()
  void goBack()
}
