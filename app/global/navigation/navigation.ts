import { packages } from '@/global/screens'
import { openOutside } from '@/global/device/browser'
import { closeKeyboard, device } from '@/global/device/state'
import { toHref } from './address'
import { $history, goTo, router } from './router'

/** So long the keyboard takes to close. */
const KEYBOARD_CLOSES = 800

/** Leads one screen back. An open keyboard closes first: otherwise that screen would jump when it does. */
export async function goBack(): Promise<void> {
  if (device.keyboardHeight) {
    const { path } = router.currentRoute.value
    await closeKeyboard()
    await new Promise(done => setTimeout(done, KEYBOARD_CLOSES))
    // A second tap has led back meanwhile.
    if (path !== router.currentRoute.value.path) return
  }
  $history.back()
}

/**
 * Opens any address, whoever wrote it: a screen ("#/app/…") in the app, everything else outside. If the app has no
 * screen for it, the member is told so.
 */
export function goToPage(address?: string | null, way?: 'menu'): void {
  const href = toHref(address)
  if (href?.startsWith('#')) goTo(href.slice(1), way)
  else if (href) openOutside(href)
}

/** For the menus, and for whatever leads into the app: a first screen begins a new way back. */
export const goToSection = (address: string): void => goToPage(address, 'menu')

/**
 * Answers the address if the app has a screen for it. Otherwise the link or button that would lead there is left out.
 */
export const findScreen = (address: string): string | undefined =>
  // Reading `packages` makes Vue call this again when more of them have loaded.
  packages.length && router.resolve(address.slice(1)).matched.length ? address : undefined
