import { App } from '@capacitor/app'
import { closeWebPage } from '@/global/device/browser'
import { storage } from '@/global/device/storage'
import { recoverPhoto } from '@/global/device/taken-photo'
import { loadAllPackages } from '@/global/screens'
import { $viewer } from '@/global/session/viewer'
import { toHref } from './address'
import { goToPage } from './navigation'
import { $history, router } from './router'

// A link such as "aimwell://app/goal/7" in an e-mail or on a web page opens that screen on a phone. Anybody may have written
// it, so it can do no more than a link in a member's text. This event also comes for the link that has started the app.
void App.addListener('appUrlOpen', ({ url }) => void openScreen(toHref(url)))

/** The storage key for the address of the screen to which going back leads. */
const PREVIOUS_SCREEN = 'previousScreen'
/** That address from before the start of the app. */
const previousScreen = storage.get(PREVIOUS_SCREEN)

/**
 * Makes going back lead to the same screen as before the start of the app. That screen only opens when the member goes back.
 * If a new goal opened earlier, for example, it would offer to be shared once more.
 */
function restorePreviousScreen(): void {
  if (!previousScreen || previousScreen === $history.getRoot().path) return
  const backStack = $history.splice(previousScreen)
  backStack.push({ path: previousScreen })
}

void router.isReady().then(() => {
  // The app only begins with a form if an iPhone that is short of memory has restarted it there.
  const isForm = router.currentRoute.value.meta.history === false
  if (isForm) restorePreviousScreen()
  router.afterEach(() => {
    if ($viewer.isKnown()) storage.set(PREVIOUS_SCREEN, $history.getPrev().path)
  })
})

// If Android has ended the app while its camera was open, this returns to the screen where the member was taking the
// photo.
void App.addListener('appRestoredResult', async result => {
  const address = recoverPhoto(result)?.address
  await router.isReady()
  if (address) restorePreviousScreen()
  await openScreen(address)
})

/** Opens a screen of the app. Does nothing for another address, or if the screen needs a member and nobody is signed in. */
async function openScreen(address?: string): Promise<void> {
  if (!address?.startsWith('#')) return
  // Only after the first screen has opened, so that going back leads there.
  await Promise.all([router.isReady(), loadAllPackages()])
  if (!$viewer.isKnown() && !router.resolve(address.slice(1)).meta.signedOut) return
  closeWebPage()
  goToPage(address)
}
