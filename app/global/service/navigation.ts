import { closeKeyboard, device } from '@/global/device/state'
import { $history, open } from './router'
import { $site } from './site'

/** One screen back. An open keyboard closes first, so that the screen below doesn't jump. */
export async function goBack(): Promise<void> {
  if (device.keyboardHeight) {
    await closeKeyboard()
    await new Promise(done => setTimeout(done, 800))
  }
  $history.back()
}

/** The path may carry a query and a fragment. */
export const goToPage = open

export const goHome = (): void => open($site.getHomePath())
