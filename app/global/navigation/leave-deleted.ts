import { dropEntered } from '@/global/base/entered'
import { goBack } from './navigation'
import { $site } from '@/settings/site'
import { $history, getScreenKey, resetHome, router } from './router'

const getKey = (path: string) => getScreenKey(router.resolve(path))

/** Leaves the screen of something that was deleted: no way back leads there, nor to another tab of its page. */
export function leaveDeleted(): void {
  const deleted = getKey(router.currentRoute.value.path)
  for (const { path } of $history.splice()) if (getKey(path) === deleted) $history.splice(path)
  if (getKey('/' + $site.home) === deleted) resetHome()
  dropEntered()
  void goBack()
}
