import { packages } from '@/global/screens'
import { openOutside } from '@/global/device/browser'
import { closeKeyboard, device } from '@/global/device/state'
import { toHref } from './address'
import { $history, router } from './router'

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

/**
 * Opens any address, whoever wrote it: a screen ("#/app/…", which may carry a query and a fragment) in the app, everything
 * else outside. One that has no screen leaves the app where it is, and says so.
 */
export function goToPage(address?: string | null): void {
  const href = toHref(address)
  if (href?.startsWith('#')) void router.push(href.slice(1))
  else if (href) openOutside(href)
}

/** The address itself, or nothing as long as no package has its screen: what would lead there is left out. */
export const findScreen = (address: string): string | undefined =>
  // Asks again when more packages come.
  packages.length && router.resolve(address.slice(1)).matched.length ? address : undefined
