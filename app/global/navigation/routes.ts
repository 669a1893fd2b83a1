import type { RouteLocationResolved, RouteRecordRaw } from 'vue-router'
import { loadAllPackages, packages, type Package, type Screen } from '@/global/screens'
import { $session } from '@/global/session/session'
import { $viewer } from '@/global/session/viewer'
import { $site } from '@/settings/site'
import { goTo, router } from './router'

declare module 'vue-router' {
  interface RouteMeta extends Omit<Screen, 'path' | 'component' | 'props'> {
    /** The name of the screen's package. */
    module?: string
  }
}

export function addPackage(settings: Package): void {
  packages.push(settings)
  for (const screen of settings.screens ?? []) {
    const route = toRoute(screen, settings.name)
    // Without this check, the router would silently replace the other screen.
    if (router.hasRoute(route.name!)) throw new Error(`Two screens have the path "${screen.path}"`)
    router.addRoute(route)
    // With `history: false`, the alias doesn't become the home screen if the app is opened there. Otherwise, going back would
    // only lead to the open screen again.
    const { path, alias } = screen
    if (alias) router.addRoute({ path: '/app' + alias, redirect: { name: path }, meta: { history: false } })
  }
  settings.start?.()
}

function toRoute({ path, component, props, ...screen }: Screen, module: string): RouteRecordRaw {
  return {
    name: path,
    path: '/app' + path,
    component,
    props: ({ params }) => ({ ...params, ...props }),
    meta: { module, ...screen },
  }
}

/**
 * Whether a package that has loaded already has this screen. `router.resolve` would log a warning for an unknown path.
 */
const isRouteRegistered = (path: string) =>
  router.getRoutes().some(route => {
    // For "/app/goal/:iGoalId", this also finds "/app/goal/7/" and "/app/goal/7?tab=2".
    const pathPattern = route.path.replace(/:\w+/g, '[^/]*')
    return new RegExp(`^${pathPattern}/?(\\?|$)`).test(path)
  })

/** Resolves the address with which the app was opened. Without one, that's the address of the home screen. */
export async function resolveOpenedAddress(hash: string): Promise<RouteLocationResolved> {
  const path = hash.replace(/^#?\/*/, '/')
  const address = path === '/' ? '/' + $site.home : path
  if (!isRouteRegistered(address)) await loadAllPackages()
  return router.resolve(address)
}

/** Returns the address of the first screen. That's the opened one, if the app has it and the person may see it. */
export function getStartPath(opened: RouteLocationResolved): string {
  const home = '/' + $site.home
  if (isRefusedInvitation(opened)) return home
  if (opened.meta.signedOut) return opened.fullPath
  if (!$session.isOpen()) return '/app/signup'
  // An unfinished sign-up leaves a token, but no member.
  if (!$viewer.isKnown()) return '/app/signin'
  return opened.matched.length ? opened.fullPath : home
}

/**
 * Makes the opened screen the home screen, so that going back ends there. Not if it's a form, which has the history setting
 * `false`, or a screen for people who aren't signed in.
 */
export function setHome({ matched, meta, path }: RouteLocationResolved): void {
  if (matched.length && !meta.signedOut && meta.history !== false) $site.home = path.slice(1)
}

/** Invitations are for new members. The router refuses to open one for a member, and tells them so. */
const isRefusedInvitation = ({ meta }: RouteLocationResolved) => !!meta.invites && $viewer.isKnown()

/**
 * If the app was opened with a refused invitation, this navigates to it once the home screen is open. The router
 * refuses that, and tells the member why.
 */
export function explainRefusedInvitation(opened: RouteLocationResolved): void {
  if (isRefusedInvitation(opened)) void router.isReady().then(() => goTo(opened.fullPath))
}
