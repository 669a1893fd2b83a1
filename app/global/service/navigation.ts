import { closeKeyboard, device } from '@/global/device/state'
import { $history, open, router } from './router'
import { $site } from './site'

/** One screen back. An open keyboard closes first, so that the screen below doesn't jump. */
export async function goBack(): Promise<void> {
  if (device.keyboardHeight) {
    const { path } = router.currentRoute.value
    await closeKeyboard()
    await new Promise(done => setTimeout(done, 800))
    // A second tap was faster.
    if (path !== router.currentRoute.value.path) return
  }
  $history.back()
}

/** The path may carry a query and a fragment. */
export const goToPage = open

export const goHome = (): void => open($site.getHomePath())
