import { reactive } from 'vue'
import { closeKeyboard } from '@/global/device/state'
import { whileOpen } from '@/global/base/while-open'

export type Side = 'left' | 'right'

/** The two side menus. The shell draws them. */
export const $menu = reactive({
  opened: '' as Side | '',
  /** No finger pulls a menu out while a screen needs the whole width. Buttons still open it. */
  isLocked: false,
  /** The package whose line is marked in the left menu. */
  active: '',

  toggle(side: Side): void {
    $menu.opened = $menu.opened === side ? '' : side
    void closeKeyboard()
  },
  close(): void {
    $menu.opened = ''
  },
})

/** Keeps the menus in as long as this screen is open. */
export const lockMenus = (): void =>
  whileOpen(() => {
    const key = {}
    locks.add(key)
    $menu.isLocked = true
    return () => {
      locks.delete(key)
      // The next screen may have locked them by then.
      $menu.isLocked = locks.size > 0
    }
  })

const locks = new Set<object>()
