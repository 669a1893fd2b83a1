import { createApp } from 'vue'
import { IonicVue } from '@ionic/vue'
import { Capacitor } from '@capacitor/core'
import '@/global/ui/theme.css'
import { listenToBackKey } from '@/global/navigation/back-key'
import { hideSplash, setUpDevice } from '@/global/device/state'
import { $history, router } from '@/global/navigation/router'
import {
  addPackage,
  explainRefusedInvitation,
  getStartPath,
  resolveOpenedAddress,
  setHome,
} from '@/global/navigation/routes'
import { applyStoredLanguage } from '@/global/session/chosen-language'
import { $session, resumeStoredSession } from '@/global/session/session'
import { endStoredSession, getEndedSessions } from '@/global/visit/end-session'
import { loadKeptPhotos } from '@/global/visit/stored-entered'
import { loadAllPackages, setPackageLoader } from '@/global/screens'
import { keepFieldInSight } from '@/global/ui/form/field-in-sight'
import { listenToEnterKey } from '@/global/ui/form/next-field'
import { $site } from '@/settings/site'
import AppShell from '@/module/core/app-shell.vue'
import core from '@/module/core/main'
import planner from '@/module/goal/planner/main'
import { preloadPlanner } from '@/module/goal/planner/planner'
import entry from '@/module/user/entry/main'

async function applySiteStyle() {
  try {
    const { keepSiteStyleUpdated } = await import('@/module/core/site-style')
    // Applies the stored stylesheet at once. The first screen doesn't wait for a newer one.
    void keepSiteStyleUpdated()
  } catch (error) {
    console.error(error)
  }
}

/** The next member on this phone must not find any pictures of the last one. */
async function deleteCachedPictures() {
  if ('caches' in globalThis) for (const name of await caches.keys()) void caches.delete(name)
}

async function startApp() {
  await applyStoredLanguage().catch(console.error)
  for (const firstPackage of [core, entry, planner]) addPackage(firstPackage)
  setPackageLoader(async () => (await import('@/module/packages')).default.forEach(addPackage))
  const openedScreen = await resolveOpenedAddress(location.hash)
  const startPath = getStartPath(openedScreen)
  setHome(openedScreen)
  explainRefusedInvitation(openedScreen)
  setTimeout(loadAllPackages, 1000)
  setUpDevice()
  listenToBackKey(() => $history.back())
  // Opens links such as "aimwell://app/goal/7".
  if (Capacitor.isNativePlatform()) void import('@/global/navigation/links')
  listenToEnterKey()
  keepFieldInSight()
  // Screens such as the sign-in end the session with which the app was closed.
  if (router.resolve(startPath).meta.endsSession) endStoredSession()
  if ($session.isOpen()) {
    await loadKeptPhotos()
    resumeStoredSession()
  } else void deleteCachedPictures()
  if (getEndedSessions().length) void import('@/global/visit/ended-sessions').then(({ endOnSite }) => endOnSite())
  if (startPath === '/app/goals') preloadPlanner(router.isReady())
  if (!$site.useLocalCss) await applySiteStyle()
  // The router opens this address when the app is mounted.
  router.options.history.replace(startPath)
  const animated = !matchMedia('(prefers-reduced-motion: reduce)').matches
  createApp(AppShell).use(IonicVue, { mode: 'md', hardwareBackButton: false, animated }).use(router).mount('#app')
  router.isReady().then(hideSplash, hideSplash)
}

// The app doesn't start in an iframe. A member's text may contain one, and the page in it could open an address of the app
// that signs the reader out.
if (window.top === window) startApp().catch(error => console.error(error))
