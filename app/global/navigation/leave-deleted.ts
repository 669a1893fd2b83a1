import { dropEntered } from '@/global/visit/entered'
import { goBack } from './navigation'
import { $site } from '@/settings/site'
import { $history, getScreenKey, resetHome, router } from './router'

const getKey = (path: string) => getScreenKey(router.resolve(path))

/** From now on no way back leads to the page of a deleted item, nor to its other tabs. */
export function removeFromHistory(path: string): void {
  const deleted = getKey(path)
  for (const entry of $history.splice(path)) if (getKey(entry.path) === deleted) $history.splice(entry.path)
  if (getKey('/' + $site.home) === deleted) resetHome()
}

/** Goes back from the page of a deleted item. Fits as the `next` of a request: it takes nothing of the reply. */
export const leaveDeleted = (): void => leaveDeletedFor()

/** The same, or leads to this list. */
export function leaveDeletedFor(list?: string): void {
  removeFromHistory(router.currentRoute.value.path)
  dropEntered()
  if (list) $history.backTo(list)
  else void goBack()
}
