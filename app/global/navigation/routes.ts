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
    // Without this, the router would replace the other screen and say nothing.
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

/** Whether one of the packages that are here has this screen. The router would complain if not. */
const isKnown = (path: string) =>
  router.getRoutes().some(route => new RegExp(`^${route.path.replace(/:\w+/g, '[^/]*')}/?(\\?|$)`).test(path))

/**
 * The screen with which the app starts: the one at the address that was opened, or else the home screen. It's the home screen
 * from then on. Without a session the app starts with the sign-up.
 */
export async function getStartPath(opened: string): Promise<string> {
  const path = opened.replace(/^#?\/*/, '/')
  const address = path === '/' ? '/' + $site.home : path
  if (!isKnown(address)) await loadAllPackages()
  const start = router.resolve(address)
  const [screen] = start.matched
  if (screen?.meta.invites && $viewer.isKnown()) {
    // As a step from the home screen it's refused, with the reason.
    void router.isReady().then(() => router.push(start.fullPath))
    return '/' + $site.home
  }
  if (screen?.meta.signedOut) return start.fullPath
  if (screen && screen.meta.history !== false) $site.home = start.path.slice(1)
  if (!$session.isOpen()) return '/app/signup'
  // A sign-up that was broken off leaves a token, but no member.
  if (!$viewer.isKnown()) return '/app/signin'
  return screen ? start.fullPath : '/' + $site.home
}
