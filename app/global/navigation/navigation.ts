import { packages } from '@/global/screens'
import { openOutside } from '@/global/device/browser'
import { closeKeyboard, device } from '@/global/device/state'
import { toHref } from './address'
import { $history, goTo, router } from './router'

/** How long the keyboard takes to close, in milliseconds. */
const KEYBOARD_CLOSE_TIME = 800

/** The number of calls of `goBack`. */
let calls = 0

/** Goes back one screen. An open keyboard is closed first, or else the previous screen would jump as it closes. */
export async function goBack(): Promise<void> {
  const ownCall = ++calls
  if (device.keyboardHeight) {
    const { path } = router.currentRoute.value
    await closeKeyboard()
    await new Promise(done => setTimeout(done, KEYBOARD_CLOSE_TIME))
    // After a second tap, the next call goes back. It may still be asking the member whether to discard what they have entered.
    const hasNextCall = ownCall !== calls
    const hasLeft = path !== router.currentRoute.value.path
    if (hasNextCall || hasLeft) return
  }
  $history.back()
}

/** Opens a screen ("#/app/…") in the app, and any other address outside. An unknown screen only causes a message. */
export function goToPage(address?: string | null, way?: 'menu'): void {
  const href = toHref(address)
  if (href?.startsWith('#')) goTo(href.slice(1), way)
  else if (href) openOutside(href)
}

/** Opens an address from a menu, or from outside the app. If its screen has `isRoot`, going back leaves the app. */
export const openAsRoot = (address: string): void => goToPage(address, 'menu')

/** Returns the address if the app has a screen for it, otherwise undefined, to hide what would lead there. */
export const findScreenAddress = (address: string): string | undefined =>
  // Reading `packages` makes Vue call this again when more of them have loaded.
  packages.length && router.resolve(address.slice(1)).matched.length ? address : undefined
