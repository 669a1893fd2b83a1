import { reactive } from 'vue'
import { Capacitor } from '@capacitor/core'
import { closeKeyboard } from '@/global/device/state'
import { whileScreenOpen } from '@/global/visit/while-open'

export type Side = 'left' | 'right'

/**
 * A swipe that starts this close to the edge of the screen pulls out a menu. Swipes further in belong to the screen.
 */
export const EDGE = 16

/** Whether a plug-in draws the left menu outside the web page, in place of the app's own. */
export const hasNativeMenu = Capacitor.isPluginAvailable('NativeControl')

/** The two side menus, which `module/core` draws. */
export const $menu = reactive({
  opened: '' as Side | '',
  /** Menus can't be pulled out by a swipe, because the open screen uses swipes itself. Buttons still open them. */
  isLocked: false,
  /** The package whose entry is marked in the left menu. */
  active: '',

  toggle(side: Side): void {
    $menu.opened = $menu.opened === side ? '' : side
    void closeKeyboard()
  },
  close(): void {
    $menu.opened = ''
  },
})

/** How many screens keep the menus closed. There are two while one of them takes the place of another. */
let locks = 0

/** Keeps swipes from pulling out the menus while this screen is open. */
export const disableMenuSwipe = (): void =>
  whileScreenOpen(() => {
    locks++
    $menu.isLocked = true
    return () => {
      locks--
      $menu.isLocked = locks > 0
    }
  })
