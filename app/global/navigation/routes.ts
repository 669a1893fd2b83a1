import type { RouteRecordRaw } from 'vue-router'
import { loadAllPackages, packages, type Package, type Screen } from '@/global/screens'
import { $session } from '@/global/session/session'
import { $viewer } from '@/global/session/viewer'
import { $site } from '@/settings/site'
import { router } from './router'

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
const hasScreen = (path: string) =>
  router.getRoutes().some(route => new RegExp(`^${route.path.replace(/:\w+/g, '[^/]*')}/?(\\?|$)`).test(path))

/**
 * Returns the address with which the app starts: the one that was opened, or else that of the home screen. The opened
 * screen becomes the home screen. Without a session the app starts with the sign-up.
 */
export async function getStartPath(opened: string): Promise<string> {
  const path = opened.replace(/^#?\/*/, '/')
  const address = path === '/' ? '/' + $site.home : path
  if (!hasScreen(address)) await loadAllPackages()
  const start = router.resolve(address)
  const [screen] = start.matched
  if (screen?.meta.invites && $viewer.isKnown()) {
    // The home screen opens first. The invitation is then refused, and the member reads why.
    void router.isReady().then(() => router.push(start.fullPath))
    return '/' + $site.home
  }
  if (screen?.meta.signedOut) return start.fullPath
  if (screen && screen.meta.history !== false) $site.home = start.path.slice(1)
  if (!$session.isOpen()) return '/app/signup'
  // An unfinished sign-up leaves a token, but no member.
  if (!$viewer.isKnown()) return '/app/signin'
  return screen ? start.fullPath : '/' + $site.home
}
