import { goBack } from './navigation'
import { $history } from './router'

/** Leaves the screen of something that was deleted: no way back leads there. */
export function leaveDeleted(): void {
  $history.splice()
  void goBack()
}
