import { ref } from 'vue'
import {
  createRouter,
  createWebHashHistory,
  isNavigationFailure,
  NavigationFailureType,
  type RouteLocation,
} from 'vue-router'
import { App } from '@capacitor/app'
import { confirmDiscard } from '@/global/visit/entered'
import { screenCloses, visits } from '@/global/visit/while-open'
import { ignoreSecondTap } from '@/global/device/second-tap'
import { $modal } from '@/global/dialog/modal'
import { closeOverlays } from '@/global/dialog/show-overlay'
import { t } from '@/global/language/language'
import { screenOutdated, markAllOutdated } from '@/global/request/changes'
import { loadAllPackages } from '@/global/screens'
import { mayOpenScreen } from '@/global/session/permissions'
import { $session, sessionBegins } from '@/global/session/session'
import { $site } from '@/settings/site'
import { goBackOnScreen } from './back-key'
import { BackStack } from './history'

const addresses = createWebHashHistory()
export const router = createRouter({ history: addresses, routes: [] })

/**
 * The direction of the last navigation, which decides from where the new screen slides in. "aside" is another tab of
 * the same page. Undefined while the first screen is open.
 */
export const lastDirection = ref<'forward' | 'back' | 'aside'>()

/** What has started the current navigation. It's empty for a link, and once the navigation has ended. */
let origin: {
  /** "back" is any way back: a button of the app, the phone's back key or the browser's back button. */
  way?: 'back' | 'menu'
  /** How far the browser's buttons have moved along the browser's own history. Negative for its back button. */
  browserDelta?: number
} = {}

/**
 * Opens a screen. From a menu, a screen with `isRoot` becomes the root of the back stack, so going back from there
 * leaves the app. From elsewhere, such as a link or a finished form, going back leads to where the member was.
 */
export function goTo(path: string, way?: 'back' | 'menu'): void {
  origin = { way }
  // `router.onError` below reports failures.
  router.push(path).catch(() => {})
}

addresses.listen((_to, _from, { delta }) => {
  origin = { way: delta < 0 ? 'back' : undefined, browserDelta: delta }
  const isPlainLink = delta === 0
  if (!isPlainLink) return
  // The router numbers the entries of the browser's history, and tells from the numbers whether the member goes back. But it
  // gives the new entry of a plain link the same number as the one before, so this adds 1.
  const { state } = addresses
  state.position = Number(state.position) + 1
  history.replaceState(state, '')
})

/** The app's own back stack. All ways back use it, also the browser's back button. */
export const $history = new BackStack({
  path: () => router.currentRoute.value.path,
  go: path => goTo(path, 'back'),
  home: () => ($session.isOpen() ? $site.home : 'app/login'),
  // Not `exitApp`, which also ends all pending requests: a task that the member has just ticked off would stay open.
  exit: () => void App.minimizeApp().catch(goHome),
})

const usualHome = $site.home
/** If the app was opened at another screen, that one counts as its home screen. This restores the usual home screen. */
export const resetHome = (): void => void ($site.home = usualHome)

/**
 * Goes to the home screen if the app can't hide itself, as on an iPhone. Otherwise the member could be stuck: an
 * iPhone that is short of memory restarts the app on the same screen, and "Back" may be the only way out of it.
 */
function goHome(): void {
  resetHome()
  // The back stack ends at the home screen, so this opens the usual one, unless it's open already.
  if ($history.hasPrev()) $history.back()
}

const updateVisits = () => void (visits.value = $history.getVisits())

// Going back must not lead to what was open before the sign-in: some of these screens end the session.
sessionBegins.add(() => {
  $history.reset()
  updateVisits()
})

const getItemId = ({ params }: RouteLocation) => Object.values(params)[0]

/**
 * Identifies the screen at an address. All tabs of an item's page have the same key, such as "group/7". The app rebuilds the
 * screen only if the key changes.
 */
export function getScreenKey(route: RouteLocation): string {
  const id = getItemId(route)
  return route.meta.page && id ? `${route.meta.page}/${id}` : route.fullPath
}

/**
 * Whether both screens are tabs of the same page. If it's an item's page, they must also show the same item. The page of a
 * root screen has no item: its parameter is the name of the tab.
 */
function isTabChange(to: RouteLocation, from: RouteLocation): boolean {
  const { page, history } = to.meta
  if (!page || page !== from.meta.page) return false
  if (history && history.isRoot) return true
  return getItemId(to) === getItemId(from)
}

export const showMissingScreenToast = (): void => void $modal.toast(t('This can not be opened in the app.'))

// Decides where going back leads.
router.beforeEach(to => {
  const { browserDelta = 0 } = origin
  // This guard also runs for the path to which it has redirected the navigation.
  const isBrowserBack = browserDelta < 0 && !to.redirectedFrom
  if (!isBrowserBack) return
  // The browser's back button first closes what lies over the screen, like the phone's back key.
  if (goBackOnScreen()) return false
  // Follows the app's back stack and not the browser's own history, unless going back would leave the app.
  if (!$history.hasPrev()) return
  const { path } = router.resolve($history.getPrev().path)
  if (path !== to.path) return path
})

// Decides whether the new screen may open.
router.beforeEach(async (to, from) => {
  const isFirstScreen = !from.matched.length
  const ownOrigin = origin
  // The first screen doesn't wait for the packages of the others.
  if (!isFirstScreen) await loadAllPackages()
  // Any text may have a link to the sign-in, for example. During a session, it doesn't open.
  if (to.meta.endsSession && $session.isOpen()) {
    if (to.meta.invites) void $modal.alert(t('This invitation is for new members.'))
    return false
  }
  if (!to.matched.length) {
    const isThereByNow = router.resolve(to.fullPath).matched.length > 0
    if (isThereByNow) return to.fullPath
    showMissingScreenToast()
    return false
  }
  const { permission } = to.meta
  if (!permission || (await mayOpenScreen(permission))) return
  // The member has moved on while this was waiting, so the router cancels this navigation anyway.
  if (origin !== ownOrigin) return
  // The member may have lost the permission since their last visit, or the app was started here. Without these two lines,
  // going back would lead here again and again.
  $history.removeScreen(to.path)
  if (to.path === '/' + $site.home) resetHome()
  return '/app/core/private-page'
})

// If the member would lose much of what they have entered, they are asked before the app goes back. As soon as they
// agree, their input is deleted. So this guard comes last, when nothing else can stop the navigation.
router.beforeResolve((to, from) => {
  const isReturn = origin.way === 'back'
  const isSameScreen = getScreenKey(to) === getScreenKey(from)
  if (isReturn && !isSameScreen) return confirmDiscard()
})

/**
 * Ends a navigation that has failed or was refused. If a button of the browser had started it, the browser already shows the
 * new address. The router restores the old one, but not if the back stack has redirected the navigation. Then this does.
 */
function rollBackNavigation({ redirectedFrom }: RouteLocation): void {
  const { browserDelta } = origin
  origin = {}
  if (redirectedFrom && browserDelta) addresses.go(-browserDelta, false)
}

// In a browser, the file of a screen may fail to load. The member must learn why nothing has opened.
router.onError((_error, to) => {
  void $modal.alert(t('Can not load data from server'))
  rollBackNavigation(to)
})

router.afterEach((to, from, failure) => {
  const isOvertaken = isNavigationFailure(failure, NavigationFailureType.cancelled)
  if (isOvertaken) return
  const isRefused = isNavigationFailure(failure, NavigationFailureType.aborted)
  if (isRefused) return rollBackNavigation(to)
  const isOpenAlready = isNavigationFailure(failure, NavigationFailureType.duplicated)
  if (isOpenAlready) reloadScreenData()
  else recordNavigation(to, from)
  origin = {}
  ignoreSecondTap()
  // After `recordNavigation`, because a window that closes now must know whether another screen is open. If so, the window opens
  // again when the member comes back.
  closeOverlays()
})

/** The link to the open screen may have been a notification, and the screen must show what that is about. */
function reloadScreenData(): void {
  markAllOutdated()
  screenOutdated.emit()
}

function recordNavigation(to: RouteLocation, from: RouteLocation): void {
  screenCloses.emit()
  const isFirstScreen = !from.matched.length
  const isReturn = origin.way === 'back'
  const direction = isReturn ? 'back' : 'forward'
  if (!isFirstScreen) lastDirection.value = isTabChange(to, from) ? 'aside' : direction
  // The visit to a screen goes on when the member comes back to it, or opens another tab of the same page.
  const isSameVisit = isReturn ? $history.continueVisit(to.path) : getScreenKey(to) === getScreenKey(from)
  if (!isSameVisit) $history.startVisit()
  const isOnStack = isReturn && isSameVisit
  if (!isOnStack) addToStack(to, from)
  updateVisits()
}

function addToStack(to: RouteLocation, from: RouteLocation): void {
  const { history, signedOut } = to.meta
  if (history === false) return
  const { title, isRoot } = history ?? {}
  const isFirstScreen = !from.matched.length
  const becomesRoot = isRoot && (isFirstScreen || origin.way === 'menu' || signedOut)
  if (becomesRoot) $history.push(title, true)
  // The tabs of a root screen share one entry on the back stack.
  else if (isRoot && isTabChange(to, from)) $history.replaceTabs(path => isTabChange(to, router.resolve(path)), title)
  else $history.push(title)
}
