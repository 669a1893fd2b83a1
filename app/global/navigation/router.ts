import { ref } from 'vue'
import {
  createRouter,
  createWebHashHistory,
  isNavigationFailure,
  NavigationFailureType,
  type RouteLocationNormalized,
} from 'vue-router'
import { App } from '@capacitor/app'
import { confirmLeave } from '@/global/visit/entered'
import { screenCloses, visits } from '@/global/visit/while-open'
import { coverTap } from '@/global/device/cover-tap'
import { $modal } from '@/global/dialog/modal'
import { closeOverlays, closeTopOverlay } from '@/global/dialog/present'
import { t } from '@/global/language/language'
import { screenOutdated, markAllOutdated } from '@/global/request/changes'
import { loadAllPackages } from '@/global/screens'
import { isAllowed } from '@/global/session/permissions'
import { $session, sessionBegins, sessionEnds } from '@/global/session/session'
import { $site } from '@/settings/site'
import { BackStack } from './history'

const addresses = createWebHashHistory()
export const router = createRouter({ history: addresses, routes: [] })

/**
 * Where the last step has led: the next screen slides in from that side. "aside" is another tab of the same page.
 * Undefined before the first step.
 */
export const lastDirection = ref<'forward' | 'back' | 'aside'>()

/**
 * How a step begins, if a link doesn't simply lead on: the app leads back, or the browser would like to; or it comes from
 * a menu.
 */
type Way = 'back' | 'browser' | 'menu'
/** That of the step that is about to begin. */
let nextWay: Way | undefined
/** Those of the steps under way: the next one can begin before the last has arrived. */
const ways = new WeakMap<Place, Way | undefined>()

/**
 * From a menu, a first screen begins a new way back, which leaves the app from there. Whoever comes there in any other
 * way, such as by a link or from a finished form, goes back to where they were.
 */
export function goTo(path: string, way?: Way): void {
  nextWay = way
  // What goes wrong is told below.
  router.push(path).catch(() => {})
}

/** How far the browser has just gone along its own history, until that has led somewhere. */
let gone = 0
addresses.listen((_to, _from, { delta }) => {
  gone = delta
  nextWay = delta < 0 ? 'browser' : undefined
  if (delta) return
  // A link has added this entry. The router gives it the position of the last one, and would find no way back from it.
  const { state } = addresses
  state.position = Number(state.position) + 1
  history.replaceState(state, '')
})

/** The app's own back stack. Every way back goes through it, also the browser's. */
export const $history = new BackStack({
  path: () => router.currentRoute.value.path,
  go: path => goTo(path, 'back'),
  home: () => ($session.isOpen() ? $site.home : 'app/login'),
  exit: async () => {
    if (await confirmLeave()) await App.exitApp().catch(leadHome)
  },
  translate: t,
})

const { home } = $site
/** The screen with which the app has started is its home screen. This makes it the usual one again. */
export const resetHome = (): void => void ($site.home = home)

/**
 * Only Android lets an app end itself. An iPhone that needs room loads the app anew where the member was, perhaps on a
 * screen that nothing but the way back leads out of.
 */
function leadHome(): void {
  resetHome()
  if ($history.hasPrev()) $history.back()
}

const noteVisits = () => void (visits.value = $history.getVisits())

// What was open before the sign-in must not come back: some of these screens end the session.
const forget = () => {
  $history.reset()
  noteVisits()
}
sessionBegins.add(forget)
sessionEnds.add(() => {
  resetHome()
  forget()
})

type Place = Pick<RouteLocationNormalized, 'path' | 'fullPath' | 'meta' | 'params'>

const getItemId = ({ params }: Place) => Object.values(params)[0]

/**
 * Two addresses with the same key are one screen: the tabs of an item's page. Between all others the screen is built
 * anew.
 */
export function getScreenKey(route: Place): string {
  const id = getItemId(route)
  return route.meta.page && id ? `${route.meta.page}/${id}` : route.fullPath
}

export const sayNoScreen = (): void => void $modal.toast(t('This can not be opened in the app.'))

function redirect(to: Place, path: string): string {
  nextWay = ways.get(to)
  return path
}

// Where does going back lead?
router.beforeEach(to => {
  const way = nextWay
  nextWay = undefined
  ways.set(to, way === 'browser' ? 'back' : way)
  if (!way || way === 'menu') return
  // Like the phone's back key.
  if (way === 'browser' && closeTopOverlay()) return false
  // A browser would lead along its own history. The app's decides, until it would leave the app.
  const target = way === 'browser' && $history.hasPrev() ? router.resolve($history.getPrev().path) : to
  return target.path === to.path || redirect(to, target.path)
})

// May this screen open?
router.beforeEach(async (to, from) => {
  const isStart = !from.matched.length
  // The first screen doesn't wait for the packages of the others.
  if (!isStart) await loadAllPackages()
  // Any text or card may have a link to the screen that ends the session. It opens only at the start of the app, or
  // after "Sign Out", which has ended the session already.
  if (to.meta.endsSession && !isStart && !from.meta.endsSession && $session.isOpen()) {
    if (to.meta.invites) void $modal.alert(t('This invitation is for new members.'))
    return false
  }
  if (!to.matched.length) {
    const isThereByNow = router.resolve(to.fullPath).matched.length > 0
    if (isThereByNow) return redirect(to, to.fullPath)
    sayNoScreen()
    return false
  }
  const { permission } = to.meta
  if (!permission || (await isAllowed(permission))) return
  // The right may have been withdrawn since: the way back must not lead here for ever.
  $history.forget(to.path)
  return redirect(to, '/app/core/private-page')
})

// May the member go back? Asked once nothing else can keep them here: what they agree to lose is gone then.
router.beforeResolve((to, from) => ways.get(to) !== 'back' || getScreenKey(to) === getScreenKey(from) || confirmLeave())

/** Where the way back of the app leads elsewhere, and the member stays, the router leaves the browser at the other address. */
function endStep({ redirectedFrom }: RouteLocationNormalized, hasFailed: boolean) {
  if (hasFailed && redirectedFrom && gone) addresses.go(-gone, false)
  gone = 0
}

router.afterEach((to, from, failure) => {
  endStep(to, isNavigationFailure(failure, NavigationFailureType.aborted))
  if (isNavigationFailure(failure, NavigationFailureType.duplicated)) {
    // To the open screen: the next step is another one.
    nextWay = undefined
    // It may have been a notification: what that tells of must be there.
    markAllOutdated()
    screenOutdated.emit()
  }
  if (failure) return
  screenCloses.emit()
  const way = ways.get(to)
  const isTab = !!to.meta.page && to.meta.page === from.meta.page && getItemId(to) === getItemId(from)
  if (from.matched.length) lastDirection.value = isTab ? 'aside' : way === 'back' ? 'back' : 'forward'
  recordStep(to, from, way === 'back', way === 'menu' || !from.matched.length)
})

function recordStep(to: Place, from: Place, isReturn: boolean, isBeginning: boolean) {
  const [last, next] = [getScreenKey(from), getScreenKey(to)]
  const isRecorded = isReturn && $history.returnTo(to.path)
  if (!isReturn && last !== next) $history.startVisit()
  const { history, page, signedOut } = to.meta
  if (history !== false && !isRecorded) {
    const { title, isRoot } = history ?? {}
    // The tabs of a first screen are one step.
    const isTab = isRoot && !!page && page === from.meta.page
    const isFirst = isBeginning || signedOut || (isTab && !$history.hasPrev(from.path))
    if (isTab && !isFirst) $history.splice(from.path)
    $history.push(title, isRoot && isFirst)
  }
  noteVisits()
}

// In a browser, the file of a screen may be out of reach: the member must learn why nothing has opened.
router.onError((_error, to) => {
  void $modal.alert(t('Can not load data from server'))
  endStep(to, true)
})

// A link to the open screen closes what lies over it, too: that isn't a step, but not a refused one either.
router.afterEach((_to, _from, failure) => {
  if (isNavigationFailure(failure, NavigationFailureType.aborted)) return
  coverTap()
  closeOverlays()
})
