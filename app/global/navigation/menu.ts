import { reactive } from 'vue'
import { Capacitor } from '@capacitor/core'
import { closeKeyboard } from '@/global/device/state'
import { whileOpen } from '@/global/visit/while-open'

export type Side = 'left' | 'right'

/** A finger must start this close to the edge to pull a menu out: further in, movements belong to the screen. */
export const EDGE = 16

/** The phone has a left menu of its own, which a plug-in draws outside the page. */
export const hasNativeMenu = Capacitor.isPluginAvailable('NativeControl')

/** The two side menus, which `module/core` draws. */
export const $menu = reactive({
  opened: '' as Side | '',
  /** The menus can't be pulled out, because the open screen needs swipes itself. Buttons still open them. */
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

const locks = new Set<object>()

/** Swipes don't open a menu as long as this screen is open. */
export const disableMenuSwipe = (): void =>
  whileOpen(() => {
    const key = {}
    locks.add(key)
    $menu.isLocked = true
    return () => {
      locks.delete(key)
      // The next screen may have locked them before this one lets go.
      $menu.isLocked = locks.size > 0
    }
  })
