import { ref } from 'vue'
import {
  createRouter,
  createWebHashHistory,
  isNavigationFailure,
  NavigationFailureType,
  type RouteLocationNormalized,
  type RouteRecordRaw,
} from 'vue-router'
import { App } from '@capacitor/app'
import { findInterrupted, forgetInterrupted, getInterrupted, mayLeave, noteInterrupted } from '@/global/base/entered'
import { screenCloses, visits } from '@/global/base/while-open'
import { coverTap } from '@/global/device/cover-tap'
import { $modal } from '@/global/dialog/modal'
import { closeOverlays } from '@/global/dialog/present'
import { allPackages, packages, type Package, type Screen } from '@/global/screens'
import { BackStack, type HistorySetting } from './history'
import { t } from '@/global/language/language'
import { $session, sessionBegins, sessionEnds } from '@/global/session/session'
import { $site } from '@/settings/site'
import { isAllowed } from '@/global/session/permissions'
import { $viewer } from '@/global/session/viewer'

declare module 'vue-router' {
  interface RouteMeta {
    module?: string
    history?: HistorySetting
    page?: string
    permission?: string
    signedOut?: boolean
    endsSession?: boolean
  }
}

const addresses = createWebHashHistory()
export const router = createRouter({ history: addresses, routes: [] })

/** Which way the last step led: the next screen slides in from that side. The first one just stands there. */
export const step = ref<'forward' | 'back'>()
/** It only led to another tab of the same page. */
export const isTabChange = ref(false)
/** Whether the step that is about to begin leads back. A browser has a way back of its own, which leads where the app's does. */
let isBack = false
let isBrowserBack = false
addresses.listen((_to, _from, { delta }) => void (isBack = isBrowserBack = delta < 0))
/** The steps that lead back, by where they go: another one may begin before they're there. */
const returns = new WeakSet<Place>()

/** The app's own back stack: every way back goes through it. */
export const $history = new BackStack({
  path: () => router.currentRoute.value.path,
  go: path => {
    isBack = path !== router.currentRoute.value.fullPath
    void router.push(path)
  },
  home: () => ($session.isOpen() ? $site.home : 'app/signup'),
  exit: async () => {
    if (await mayLeave()) await App.exitApp().catch(() => {})
  },
  translate: t,
})

const { home } = $site
/** Home is where the app was started, until there is nothing there any more. */
export const resetHome = (): void => void ($site.home = home)

// What was open before the sign-in would end the session again.
const forget = () => {
  $history.reset()
  forgetInterrupted()
  visits.value = $history.getVisits()
}
sessionBegins.add(forget)
sessionEnds.add(() => {
  resetHome()
  forget()
})

export function addPackage(settings: Package): void {
  packages.push(settings)
  for (const screen of settings.screens ?? []) {
    const route = toRoute(screen, settings.name)
    // The router would let the first one go without a word.
    if (router.hasRoute(route.name!)) throw new Error(`Two screens are named "${screen.name}"`)
    router.addRoute(route)
  }
  settings.start?.()
}

function toRoute({ name, path, component, props, ...screen }: Screen, module: string): RouteRecordRaw {
  return {
    name: 'app.' + name,
    path: '/app' + path,
    component,
    props: ({ params }) => ({ ...params, ...props }),
    meta: { module, ...screen },
  }
}

type Place = Pick<RouteLocationNormalized, 'fullPath' | 'meta' | 'params'>

const getItemId = ({ params }: Place) => Object.values(params)[0]

/** Tells apart what is built anew from the page of an item, which stays while its tabs change. */
export function getScreenKey(route: Place): string {
  const id = getItemId(route)
  return route.meta.page && id ? `${route.meta.page}/${id}` : route.fullPath
}

/**
 * Where a start leads: the address that the page was opened at, if there is a screen for it, else home or the sign-up.
 * That screen is home for the whole run. A token without a member record is what a broken sign-up leaves behind.
 */
export async function getStartPath(address: string): Promise<string> {
  const path = address.replace(/^#?\/*/, '/')
  const find = () => router.resolve(path === '/' ? '/' + $site.home : path)
  if (!find().matched.length) await allPackages()
  const start = find()
  const [screen] = start.matched
  if (screen?.meta.signedOut) return start.fullPath
  if (screen && screen.meta.history !== false) $site.home = start.path.slice(1)
  if (!$session.isOpen()) return '/app/signup'
  if (!$viewer.isKnown()) return '/app/signin'
  return screen ? start.fullPath : '/' + $site.home
}

/** The site has more than the app can show. A tap on that must not stay without an answer either. */
export const sayNoScreen = (): void => void $modal.toast(t('This can not be opened in the app.'))

router.beforeEach(async (to, from) => {
  const [leadsBack, isBrowsers] = [isBack, isBrowserBack]
  isBack = isBrowserBack = false
  const redirect = (path: string) => {
    isBack = leadsBack
    return path
  }
  if (leadsBack) {
    const target = isBrowsers ? router.resolve($history.getPrev().path) : to
    if (getScreenKey(target) !== getScreenKey(from) && !(await mayLeave())) return false
    if (target.path !== to.path) return redirect(target.path)
    returns.add(to)
  }
  // Only the first page may stand before all packages are there.
  if (from.matched.length) await allPackages()
  // Any text, card or address bar may lead there. Whoever taps "Sign Out" has no session by now.
  if (to.meta.endsSession && from.matched.length && !from.meta.endsSession && $session.isOpen()) return false
  if (!to.matched.length) {
    if (router.resolve(to.fullPath).matched.length) return redirect(to.fullPath)
    sayNoScreen()
    return false
  }
  const { permission } = to.meta
  if (permission && !(await isAllowed(permission))) return redirect('/app/core/private-page')
})

router.afterEach((to, from, failure) => {
  const isReturn = returns.has(to)
  if (failure) return
  screenCloses.emit()
  if (from.matched.length) step.value = isReturn ? 'back' : 'forward'
  isTabChange.value = !!to.meta.page && to.meta.page === from.meta.page && getItemId(to) === getItemId(from)
  const [last, next] = [getScreenKey(from), getScreenKey(to)]
  if (last !== next) noteInterrupted(last, isReturn)
  if (isReturn) $history.returnTo(to.path)
  else if (last !== next) $history.startVisit(findInterrupted(next))
  const { history } = to.meta
  if (history !== false) $history.push(history?.title, history?.isRoot)
  visits.value = [...$history.getVisits(), ...getInterrupted()]
})

// Phones have every screen with them. In a browser a screen's file may be out of reach, and a tap must not stay without
// an answer.
router.onError(() => void $modal.alert(t('Can not load data from server')))

// Also after a link to where one is.
router.afterEach((_to, _from, failure) => {
  if (isNavigationFailure(failure, NavigationFailureType.aborted)) return
  coverTap()
  closeOverlays()
})
