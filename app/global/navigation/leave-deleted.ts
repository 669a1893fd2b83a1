import { goBack } from './navigation'
import { $history } from './router'

/** Leaves the screen of something that was deleted: no way back leads there. */
export function leaveDeleted(): void {
  $history.splice()
  void goBack()
}

/** The same for the page of an item, where each tab has an address. */
export function leaveDeletedPage(tabs: { address: string }[]): void {
  for (const { address } of tabs) $history.splice(address.slice(1))
  void goBack()
}
