import { dropEntered } from '@/global/visit/entered'
import { goBack } from './navigation'
import { $site } from '@/settings/site'
import { $history, getScreenKey, resetHome, router } from './router'

const getKey = (path: string) => getScreenKey(router.resolve(path))

/** From now on no way back leads to the page of a deleted item, nor to its other tabs. */
export function forgetPage(path: string): void {
  const deleted = getKey(path)
  for (const entry of $history.splice(path)) if (getKey(entry.path) === deleted) $history.splice(entry.path)
  if (getKey('/' + $site.home) === deleted) resetHome()
}

function leave(go: () => unknown): void {
  forgetPage(router.currentRoute.value.path)
  dropEntered()
  go()
}

/** Goes back from the page of a deleted item. */
export const leaveDeleted = (): void => leave(goBack)

/** Leads from there to the list of the member's own. */
export const leaveDeletedTo = (list: string) => (): void => leave(() => $history.backTo(list))
