import { reactive } from 'vue'
import { whileOpen } from '@/global/base/while-open'

export type Side = 'left' | 'right'

/** A line of the left menu; "devider" draws a line between two others. */
export interface MenuItem {
  type: 'item' | 'devider'
  icon: string
  label: string
  path: string
}

export interface MenuViewer {
  image: string
  icon: string
  label: string
  path: string
}

/** The two side menus. The shell draws them. */
export const $menu = reactive({
  opened: '' as Side | '',
  /** No finger pulls a menu out while a screen needs the whole width. Buttons still open it. */
  isLocked: false,
  /** Whose line is marked in the left menu: a package's name or a line's label. */
  active: '',
  /** Take the place of the lines that the packages bring, and of the signed-in member. */
  items: undefined as MenuItem[] | undefined,
  viewer: undefined as MenuViewer | undefined,

  toggle(side: Side): void {
    $menu.opened = $menu.opened === side ? '' : side
  },
  close(): void {
    $menu.opened = ''
  },

  showMenu: (): void => void ($menu.opened = 'left'),
  hideMenu: (): void => void ($menu.opened === 'left' && $menu.close()),
  toggleMenu: (): void => $menu.toggle('left'),
  lockMenu: (): void => void ($menu.isLocked = true),
  unlockMenu: (): void => void ($menu.isLocked = false),
  setActiveMenu: (name: string): void => void ($menu.active = name),
  setActiveItem: (name: string): void => void ($menu.active = name),
  updateMenuItems: (items: MenuItem[]): void => void ($menu.items = items),
  updateMenuViewer: (viewer: MenuViewer): void => void ($menu.viewer = viewer),
})

/** Keeps the menus in as long as this screen is open. */
export const lockMenus = (): void =>
  whileOpen(() => {
    const key = {}
    locks.add(key)
    $menu.lockMenu()
    // The next screen may have locked them by then.
    return () => void (locks.delete(key) && !locks.size && $menu.unlockMenu())
  })

const locks = new Set<object>()
